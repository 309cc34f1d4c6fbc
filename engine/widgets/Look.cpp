/*
 * Makes a still copy of a widget by copying only the components that shape or draw it, then fixing
 * its size and place.
 */
#include "engine/widgets/Look.h"

#include "engine/scene/Copier.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Text.h"

namespace tindlewick {

static bool isLook(const Component& component) {
    // Derived types pass as well, so a Row is kept as a LayoutGroup.
    auto is = [&]<class... T>(std::type_identity<T>...) { return (dynamic_cast<const T*>(&component) || ...); };
    return is(std::type_identity<Rect>(), std::type_identity<OpacityGroup>(), std::type_identity<Image>(),
              std::type_identity<Text>(), std::type_identity<LayoutGroup>(), std::type_identity<Aspect>());
}

Rect& CopyLook(const Rect& widget, SceneObject& parent) {
    // Read as a plain number, because the anchors that may stretch the widget are replaced below.
    const auto size = widget.size();
    auto copy = Create<SceneObject>();
    copy->setName(widget.object().name() + "(Look)");
    Copier::copyInto(widget.object(), *copy, isLook);
    copy->setParent(&parent);
    // An opacity group that came along is reused, not doubled.
    auto* group = copy->find<OpacityGroup>();
    (group ? *group : copy->add<OpacityGroup>()).setTakesPointer(false);
    auto& look = *copy->find<Rect>();
    look.setAnchor({});
    look.setPivot({0.5f, 0.5f});
    look.setMargin({});
    look.setFloating(true);
    look.setSize(size);
    return look;
}

}
