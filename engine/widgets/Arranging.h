#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/ScrollView.h"

// What code does with widgets that stand already.
namespace tindlewick {

void SetSpriteNativeSize(Image& image, Sprite sprite);    ///< shows it as large as it was drawn
void AnchorsToCorners(Rect& target);    ///< it stays where it is, and from now on grows with the one above

/// How far to scroll until an entry lies in the middle; the ends may keep it from there.
float ComputeCenterVerticallyOffset(const ScrollView& scrollRect, const Rect& target);
void CenterVerticallyOn(ScrollView& scrollRect, const Rect& target);
Tween DOCenterVerticallyOn(ScrollView& scrollRect, const Rect& target, float duration);

Promise<Ref<Button>> ToPromise(Button& button);    ///< its next click

}
