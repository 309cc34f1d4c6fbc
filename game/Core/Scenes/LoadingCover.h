#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::scenes {

/// What hides the game while a level loads. The loading screen of the interface is one.
class LoadingCover : public Component {
public:
    virtual Task<> Show() = 0;    ///< ends when it covers everything
    virtual Task<> Hide() = 0;    ///< ends when nothing of it is left
    virtual bool IsLoading() const = 0;
    virtual float TransitionDuration() const = 0;    ///< of each fade, in seconds
    virtual void OfferReturn() {}                    ///< it takes long: the player may go back to the title instead

    Event<> OnShowFadeStarted, OnShowFadeEnded, OnHideFadeStarted, OnHideFadeEnded;
};

}
