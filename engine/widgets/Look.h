#pragma once

#include "engine/widgets/Rect.h"

namespace tindlewick {

/// What a widget looks like at this moment, without anything that it does: what a finger carries away, or what stays in
/// its place. It hangs on the middle of its new parent, as large as the widget is, and takes no pointer.
Rect& CopyLook(const Rect& widget, SceneObject& parent);

}
