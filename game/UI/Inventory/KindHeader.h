#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/Popovers/ItemPopovers.h"

namespace tindlewick::inventory {

/// Where a kind of item stands, large and in the light of its rarity, as high as there is room for it.
class KindScene : public Component {
public:
    void Show(const items::ItemType& type);

private:
    void LateUpdate() override;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<Rect> _stand;
    Ref<Image> _picture, _light;
    Ref<Image> _blade;                        // instead of the picture: what is long hovers
    Ref<SceneObject> _figure;                 // holds up what is worn on the chest
    Ref<SceneObject> _shadow, _softShadow;    // on the ground: the second below what hovers high
    Ref<SceneObject> _firelight;              // of what burns
    Map<items::Category, float> _lowered;     // there is air below them in their pictures
    float _counter = 0;                       // how high things stand on it, for one as wide as the scene
    FIELDS(_counter, _itemsConfig, _stand, _picture, _light, _blade, _figure, _shadow, _softShadow, _firelight,
           _lowered)
    std::optional<float> _ground;
};

/// The head of a panel about one kind of item: its picture, its name, how rare it is and who wears it where.
class KindHeader : public Component {
public:
    void Init(const items::ItemType& type);

private:
    Asset<appearances::ItemsConfig> _itemsConfig;
    Maybe<items::UniversalItemElement> _item;
    Maybe<KindScene> _scene;
    Ref<Text> _name;
    Maybe<Text> _kind;
    Map<items::PawnType, LocalizedString> _classes;
    Map<items::Category, LocalizedString> _slots;
    Map<items::Category, LocalizedString> _kinds;    // sentences for what isn't equipment, where both can be shown
    FIELDS(_itemsConfig, _item, _scene, _name, _kind, _classes, _slots, _kinds)
};

/// A list that is as high as what lies in it. Of more rows than there is room for, the last one is cut, so that one
/// sees that they go on.
class FewRows : public Component {
private:
    void LateUpdate() override;
    float _row = 0, _most = 1.5f;    // how high one is, and how many are seen
    FIELDS(_row, _most)
};

// What was pressed explains itself in a bubble.
Task<> Explain(Ref<items::AttributeController> row);
Task<> Explain(Ref<items::AttributeController> row, items::ItemTypeIdentifier identifier, items::AttributeStack stack);
void Explain(const items::QualityAttributeController& quality);
Task<> Explain(Ref<Rect> place, items::Item gem);
/// Why a tap on this card didn't do what one expects of it.
void Explain(const items::ItemGridController& list, const items::Item& item, std::string_view text);
/// What is worn asks for two presses: the first one opens its lock and says who wears it, the next one is to take it
/// off.
bool IsUnlocked(Ref<items::ItemView>& unlocked, items::ItemView& pressed, const items::ItemGridController& list,
                std::string_view text);

}
