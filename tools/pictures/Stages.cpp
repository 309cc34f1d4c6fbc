// Who stands on the stages of the menus, and the cloth that hangs there.
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "engine/widgets/Image.h"
#include "game/Kit/Stages/Previews.h"

namespace tindlewick::pictures {
namespace {

/// The scene of a stage, and its picture over the whole screen.
template <class T> T& open(scenes::Level level, const char* shown = "Kit/StageView") {
    auto* stage = Instantiate(library().get(fmt::format("Scenes/{}", nameOf(level))))->findBelow<T>();
    auto& backdrop = *Instantiate(library().get("Kit/Backdrop"));
    auto& view = *Instantiate(library().get(shown), &backdrop);
    view.find<stages::StageView>()->SetLevel(level);
    return *stage;
}

}

/// A class, a commander or a companion: tools/shot stage PetDoz out.png. "armory-Mage" is one on the plinth of the
/// armory, "ghost-Mage" likewise, "court-Rorevo" is a commander with all that is around him, "season" the book of the
/// season.
static const Picture stage(
    "stage",
    [](const std::string& name) {
        using scenes::Level;
        const auto dash = name.find('-');
        const auto subject = name.substr(dash + 1);
        if (name == "season") open<stages::SeasonPassSceneController>(Level::SeasonPass, "Stages/Court").Activate();
        else if (auto pet = fromName<items::NftType>(subject); pet && items::ToPet(*pet) != items::Pet::None) {
            const bool flies = items::ToPet(*pet) == items::Pet::Zuver;
            open<stages::PetPreviewController>(flies ? Level::ZuverPreview : Level::RovizPreview).StartPreview(*pet);
        } else if (auto commander = fromName<wire::CommanderType>(subject)) {
            auto& preview = open<stages::CommanderPreview>(
                Level::CommanderBackground, name.starts_with("court") ? "Stages/Court" : "Kit/StageView");
            preview.SetType(*commander).forget();
            preview.SetPet(items::NftType::PetDoz);
        } else if (auto type = fromName<wire::PawnType>(subject); type && dash == name.npos)
            open<stages::HeroPreview>(Level::HeroPreview).StartPreview(*type, false);
        else if (type) open<stages::PawnPreview>(Level::Armory).StartPreview(*type, name.starts_with("ghost"));
        else throw std::invalid_argument(fmt::format("nobody is named '{}'; Knight, Rorevo and PetDoz are", subject));
    },
    {900, 1000});

/// What assets/Textures has of a commander's house: tools/shot banner Rorevo assets/Textures/BannerRorevo.png
static const Picture banner("banner",
                            [](const std::string& name) {
                                auto& cloth = *Instantiate(library().get("Stages/BannerCloth"));
                                for (auto& house : cloth.children()) house->setActive(house->name() == name);
                            },
                            {256, 512});

}
