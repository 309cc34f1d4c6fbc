#pragma once

#include "engine/base/Scope.h"
#include "game/Kit/Heroes/Growth.h"

namespace tindlewick::armory {

bool CanLevelUp(const heroes::Hero& hero);    ///< for nothing: a breakthrough has its price

std::string SkillWithSign(wire::SkillType skill);

/// What a hero learns next, where matches alone lead to it, and after how many that teach him so much.
struct NextLesson {
    std::shared_ptr<heroes::Hero> hero;
    wire::SkillType skill = wire::SkillType::None;
    int matches = 0;    ///< none when he need only be trained

    static std::optional<NextLesson> Of(const std::shared_ptr<heroes::Hero>& hero, float experience);
    static void Choose(std::optional<NextLesson>& soonest, std::optional<NextLesson> other);    ///< that takes matches
};

/// What the last match of this session has taught each hero who fought.
struct LastTeaching {
    float experience = 0;
};

/// Trains all who have learnt enough with one press, and tells what has become better.
class HeroTraining : public Component {
public:
    std::vector<std::shared_ptr<heroes::Hero>> Learned() const;
    Task<> TrainAll();
    Task<> Show(std::vector<Fitting> grown, std::vector<int> levels = {});
    Event<Fitting, int> OnTrained;    ///< each of them, with the level that he has reached

private:
    void Created() override;
    void Init();
    ArmoryPawn pawnOf(const heroes::Hero& hero) const;

    Asset<ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<SceneObject> _growthPopup;    // none where the screen itself tells what has become better
    Maybe<SceneObject> _button;         // there while it would do something
    int _pause = 0;                     // milliseconds between two, for whoever watches
    FIELDS(_armorySubsystem, _heroesSubsystem, _growthPopup, _button, _pause)
    OPERATIONS(TrainAll)
    Busy _training;
};

}
