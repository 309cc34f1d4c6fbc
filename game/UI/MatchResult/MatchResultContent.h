#pragma once

#include "game/Core/Match/Match.h"
#include "game/Kit/FadeTransition.h"
#include "game/Kit/Loops.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "game/UI/MatchResult/PlayerRankController.h"
#include "protocol/Level.h"

// The pages that follow the outcome: what the match brought.
namespace tindlewick::results {

/// One page. It comes, plays what it has to tell, and waits for the player. A tap hurries what moves.
class MatchResultContent : public hud::MatchWidget {
public:
    virtual void Init(const wire::MatchResultResponse& response);
    virtual void HandleMatchResultUpdated(const wire::MatchResultResponse& /*response*/) {}    ///< it knows more now
    virtual bool IsNecessary() const;
    virtual bool canBeLeftOut() const { return true; }
    virtual Task<> Process();
    void EndContent() { end().forget(); }    ///< the player goes on
    void Continue();                         ///< hurries what moves; when all of it was told, the player goes on
    void Tap() {
        if (_playing || (leavesByTap() && !_settling)) Continue();
    }
    Event<> onContentEnd;

protected:
    Task<> Start() override { return {}; }
    virtual Task<> Play() { co_return; }
    virtual void Leave() {}                               ///< before it fades
    virtual bool leavesByTap() const { return false; }    ///< others have a button for it
    /// What comes where another button was doesn't take the second half of a double tap.
    Task<> Settle();
    virtual OpacityGroup* actions() const { return nullptr; }    ///< with its buttons
    std::shared_ptr<void> playOn();                              ///< as long as it is held, a tap hurries what moves

private:
    void Update() override;
    Task<> end();
    Ref<kit::FadeTransition> _fadeInTransition, _fadeOutTransition;
    std::vector<match::MatchType> _skipTypeConfig;
    FIELDS(onContentEnd, _fadeInTransition, _fadeOutTransition, _skipTypeConfig)
    OPERATIONS(EndContent, Continue)
    Busy _playing, _ending, _settling;
    bool _isHurried = false;
};

/// Shows the pages of the match's mode one after the other, and leaves for the next level after the last.
class MatchResultContentController : public hud::MatchWidget {
public:
    void Init(const wire::MatchResultResponse& response);
    void Next();
    void LeaveOut() {
        std::erase_if(_content, [](auto& page) { return page->canBeLeftOut(); });
    }
    void Tap() {
        if (_currentContent) _currentContent->Tap();
    }
    void HandleMatchResultUpdated(const wire::MatchResultResponse& response);

private:
    Task<> Start() override { return {}; }
    Map<match::GameMode, std::vector<Ref<MatchResultContent>>> _gameModeContent;
    scenes::Level _nextLevel = scenes::Level::MainMenu;
    FIELDS(_gameModeContent, _nextLevel)

    std::vector<Ref<MatchResultContent>> _content;
    Ref<MatchResultContent> _currentContent;
};

/// What the match did to the player's rank. A star that he has won is told with the outcome already; a new rank makes
/// room for what it brings by itself.
class MatchResultRankedRanking : public MatchResultContent {
public:
    void Init(const wire::MatchResultResponse& response) override;
    bool IsNecessary() const override;    ///< where the rank changes, or a star is lost
    bool canBeLeftOut() const override { return _matchResult.winningPlayer != match().player(); }

private:
    Task<> Play() override;
    Task<> StartRankSequence();

    Ref<PlayerRankController> _rankController;
    Ref<MatchResultGrandmasterValuesController> _grandmasterValues;
    Ref<OpacityGroup> _returnButtonContainer;
    Ref<SceneObject> _rankUpParticles;
    int _rankSequenceDelay = 1000, _rankUpDelay = 1000, _newRankStays = 900;    // milliseconds
    FIELDS(_rankController, _grandmasterValues, _returnButtonContainer, _rankUpParticles, _rankSequenceDelay,
           _rankUpDelay, _newRankStays)
    wire::MatchResultResponse _matchResult;
};

}
