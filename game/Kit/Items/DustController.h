#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/ItemsConfig.h"

namespace tindlewick::items {

/// An amount of dust of one rarity. It can be pressed (see Kit/Dust).
class DustController : public Component {
public:
    void Init(Rarity rarity, int value, std::optional<Color> color = {});
    void SetRarity(Rarity rarity);
    void SetValue(int value, std::optional<Color> color = {});    ///< without a colour of its own: that of the theme
    Rarity rarity() const { return _rarity; }
    int value() const { return _amount; }
    Event<Ref<DustController>> OnClicked;

private:
    Task<> Start() override;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Maybe<Image> _containerImage, _rewardImage;
    Maybe<Text> _nameText;
    Ref<Text> _value;
    bool _setFontColor = true;
    FIELDS(OnClicked, _itemsConfig, _containerImage, _rewardImage, _nameText, _value, _setFontColor)
    Rarity _rarity{};
    int _amount = 0;
};

}
