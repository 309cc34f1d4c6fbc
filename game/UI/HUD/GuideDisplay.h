#pragma once

#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// Shows whoever does nothing in his placing turn, for a while, what he could do: a hand points at the first card, and
/// says so. Only in matches against other players. Choosing a pawn, placing one and the next turn take it away again.
class GuideDisplay : public MatchWidget {
public:
    void SetActive(bool value) { _active = value; }
    bool IsActive() const { return _active; }
    bool IsGuiding() const { return _isGuiding; }

private:
    void Follow(match::EventBus& events) override;
    void LateUpdate() override;
    bool mayGuide() const;
    Task<> BringGuide();
    Task<> PutAway(bool startsAnew);

    float _guideAfterInactiveTime = 5;    // seconds
    LocalizedString _words;
    FIELDS(_guideAfterInactiveTime, _words)
    bool _active = false, _isGuiding = false;
    float _inactiveTimer = 0;
    Latest _guiding;
};

}
