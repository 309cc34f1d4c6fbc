#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// How many flames each side will hold when the turn changes, and what that costs the commander of the side with fewer.
/// A press explains it.
class FlameBalance : public Panel {
public:
    struct Outlook {
        int own = 0, opponents = 0, damage = 0;
        bool isSure = true;    ///< else somebody of the player's only stands on a flame, and may walk on
        friend bool operator==(const Outlook&, const Outlook&) = default;
    };
    Outlook outlook() const;

private:
    void Follow(match::EventBus& events) override;
    vec2 away() const override { return {0, -rect().height() * 1.5f}; }
    Task<> Refresh();
    void Explain();

    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Text> _own, _opponents;                   // how many flames they hold
    Ref<Text> _even, _ownCost, _opponentsCost;    // whom it costs what, or nobody anything
    Ref<Rect> _ownCount;
    struct Wording {
        LocalizedString sure, open;
        FIELDS(sure, open)
    };
    Wording _evenWording, _ownWording, _opponentsWording;
    float _swing = 0.16f, _swingSeconds = 0.6f;    // of what isn't sure
    LocalizedString _title, _explanation;
    FIELDS(_configSubsystem, _own, _opponents, _even, _ownCost, _opponentsCost, _ownCount, _evenWording, _ownWording,
           _opponentsWording, _swing, _swingSeconds, _title, _explanation)
    OPERATIONS(Explain)
    Latest _refreshing;
    Outlook _shown;
};

}
