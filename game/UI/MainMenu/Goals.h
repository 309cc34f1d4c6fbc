#pragma once

#include "engine/widgets/Bar.h"
#include "game/Core/Achievements/AchievementsSubsystem.h"
#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/BeginnersTrial/BeginnersTrialSubsystem.h"
#include "game/Core/Communication/MessageTexts.h"
#include "game/Core/Quests/QuestSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/UI/Armory/Training.h"

// What the player can reach next, said where he reaches it.
namespace tindlewick::mainmenu {

ENUM(NextStep, std::int32_t, Lessons = 0, Star, Power, Summit, Chest, Things, Heroes, Gifts, Runestones)

struct NextStepText {
    LocalizedString goal, way;
    Sprite icon;
    bool leads = false;    // a press goes there, or does it
    FIELDS(goal, way, icon, leads)
};

/// Which way of the hub has just opened, or opens next, and when that is; gone once all are open.
class OpeningController : public Component {
public:
    void Init();

private:
    void Created() override;
    Task<> Start() override;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    std::vector<std::string> _entries;    // that are worth waiting for, by their names in the hub
    Ref<Image> _icon;
    Ref<Text> _when;
    LocalizedString _afterMatches, _afterNext, _fromRank, _isOpen;    // they name {what}, {amount} and {rank}
    FIELDS(_eventHub, _profileSubsystem, _entries, _icon, _when, _afterMatches, _afterNext, _fromRank, _isOpen)
};

/// The skill that one of the army learns soonest, and after how many matches; gone while that takes long.
class NextSkillController : public Component {
public:
    void Init();

private:
    void Created() override;
    Asset<events::EventHub> _eventHub;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<appearances::SkillsConfig> _skillsConfig;
    Ref<Image> _icon;
    Ref<Text> _when;
    LocalizedString _next, _after;    // they name {amount}, {hero} and {skill}
    int _nearMatches = 6;
    float _experience = 30;    // that a match brings, as long as none of this session has shown it
    FIELDS(_eventHub, _heroesSubsystem, _armorySubsystem, _skillsConfig, _icon, _when, _next, _after, _nearMatches,
           _experience)
};

/// The next rank, and how many stars are missing to it.
class NextRankController : public Component {
    void Created() override;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::RanksConfig> _ranksConfig;
    Ref<standing::RankIcon> _icon;
    Ref<Text> _way;
    LocalizedString _oneStarLeft, _starsLeft;    // they name {amount} and {rank}
    FIELDS(_configSubsystem, _profileSubsystem, _ranksConfig, _icon, _way, _oneStarLeft, _starsLeft)
};

/// What waits in the journal to be taken; else the quest that has come furthest, and of those that haven't begun, the
/// shortest.
class NearestController : public Component {
public:
    void Init();

private:
    void Created() override;
    std::optional<wire::RewardDefinition> Waiting() const;    ///< today's gift first
    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<config::QuestLocalizationConfig> _questLocalizationConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<Text> _name, _progress;
    Ref<Bar> _bar;
    Ref<items::RewardController> _reward;    // what waits
    Ref<SceneObject> _ready;                 // says so
    Ref<SceneObject> _sign, _way;            // of a quest that goes on
    int _matches = 0;                        // that a player has fought before he hears of a quest
    FIELDS(_questSubsystem, _questLocalizationConfig, _profileSubsystem, _achievementsSubsystem, _rewardsSubsystem,
           _eventHub, _name, _progress, _bar, _reward, _ready, _sign, _way, _matches)
};

/// One thing at a time: what makes the army stronger at once, by a press; else what the next victory brings. A star,
/// and how many of them make the next rank; or what keeps the star away. Below that, what there is to look forward to.
class NextStarController : public Component {
public:
    NextStep Step() const;
    void Init();
    Task<> Go();
    bool Leads() const { return _isLeading; }    ///< a press does something worth doing

private:
    void Created() override;
    Task<> Start() override;
    const wire::RankingInformation* informationOf(wire::Rank rank) const;
    std::vector<armory::Fitting> fittings() const;    ///< for empty places
    Task<> PutOn();
    Task<> TakeGifts();    ///< all that the journal, the trial and the season pass have for him
    Task<> TakeTrialRewards();
    Task<bool> TakeQuests();    ///< whether there were any
    Task<> TakeSeasonRewards();
    /// What there is to take: today's gift, or the next one of the season pass; none where the journal has others.
    std::optional<wire::RewardDefinition> Gift() const;
    /// Whom the fewest runestones raise a level, and how many; nobody once the player knows what they are for.
    std::pair<std::shared_ptr<heroes::Hero>, int> pupil() const;

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<quests::QuestSubsystem> _questSubsystem;
    Asset<achievements::AchievementsSubsystem> _achievementsSubsystem;
    Asset<seasons::SeasonSubsystem> _seasonSubsystem;
    Asset<trial::BeginnersTrialSubsystem> _beginnersTrialSubsystem;
    Ref<Text> _goal,
        _way;    // they name {amount}, {rank}, {hero}, and by how many per cent that rank brings more {coins}
    Ref<Image> _icon;
    Ref<items::RewardController> _gift;    // instead of it
    Ref<SceneObject> _arrow;
    Ref<armory::HeroTraining> _training;
    Sprite _litPlate;    // while a press leads on
    Map<NextStep, NextStepText> _texts;
    NextStepText _lastStar;                    // where the next one makes the next rank
    NextStepText _manyChests;                  // {amount} of them
    NextStepText _todaysGift, _seasonsGift;    // they name the {gift}
    FIELDS(_armorySubsystem, _configSubsystem, _profileSubsystem, _eventHub, _ranksConfig, _itemSubsystem,
           _heroesSubsystem, _rewardsSubsystem, _questSubsystem, _achievementsSubsystem, _seasonSubsystem,
           _beginnersTrialSubsystem, _goal, _way, _icon, _gift, _arrow, _training, _litPlate, _texts, _lastStar,
           _manyChests, _todaysGift, _seasonsGift)
    OPERATIONS(Go)
    Ref<Image> _plate;    // that it stands on
    Sprite _calmPlate;
    bool _isLeading = false;
    Busy _going;
};

/// Says that something waits behind what it stands on: by a dot, or aloud.
class HubMark : public Component {
public:
    void SpeakUp(bool isLoud);
    bool IsLoud() const { return _loud->isActive(); }
    int worth() const { return _worth; }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override { Enabled(); }
    Ref<SceneObject> _loud, _quiet;
    int _worth = 100;    // the smallest speaks
    FIELDS(_loud, _quiet, _worth)
};

/// Of all that waits only one thing speaks up, what is most worth taking; and nothing while what to do next leads
/// to something. What is folded away speaks through the button that unfolds it.
class HubMarks : public Component {
public:
    void Add(HubMark& mark);
    void Changed() { _isStale = true; }    ///< one came or went

private:
    void LateUpdate() override;
    Ref<NextStarController> _next;
    FIELDS(_next)
    std::vector<Ref<HubMark>> _marks;    // by their worth
    bool _isStale = true, _wasLeading = false;
};

/// Shows its object while a hero can take his next level for nothing.
class HeroReadyBadge : public Component {
public:
    void Init();

private:
    Task<> Start() override;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<SceneObject> _badge;
    FIELDS(_heroesSubsystem, _eventHub, _badge)
};

}
