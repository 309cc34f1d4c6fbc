// A chest from its fall to its last card, without a server.
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "engine/base/InputEvents.h"
#include "engine/base/Screen.h"
#include "game/UI/Chests/ClaimChestScreen.h"

namespace tindlewick::pictures {
namespace {

// Only plans the tap and returns at once. The place is a share of the screen, turned into pixels
// when the tap happens: (0.5, 0.6) on 1280 by 720 is (640, 432). The pointer moves there before it
// goes down and up, as a real one would.
void tapAt(double seconds, vec2 place) {
    PlanAction(
        [=] {
            using enum InputEvent::Kind;
            auto& application = Application::current();
            for (auto kind : {PointerMove, PointerDown, PointerUp})
                application.get<InputEvents>().add(
                    {.kind = kind, .position = place * vec2(application.get<Screen>().size)});
        },
        int(seconds * 1000));
}

}

/// What is in it: tools/shot chest "MiscChestRare KnightHeadUncommon1 ArcherWeaponEpic1+ MageWeaponLegendary1" a.png.
/// Without a thing it is as the shop shows it. "+" makes a thing golden. It is tapped after two seconds, and "all"
/// turns all cards after six.
static const Picture
    chest("chest",
          [](const std::string& subject) {
              library().single<communication::CommunicationSubsystem>().Setup();
              library().single<config::ConfigSubsystem>().Setup();
              library().single<items::ItemSubsystem>().Setup();
              library().single<input::InputSubsystem>().Setup();
              wire::PendingChest chest{.finished = true, .packageSize = 5};
              // Words may come in any order. A chest type replaces the one before it, so the last
              // counts; other known types become cards in the order given, and an unknown name
              // ends the picture with an error.
              std::istringstream words(subject);
              for (std::string word; words >> word;) {
                  const bool isGold = word.ends_with('+');
                  // The sign has to go before the name is looked up, since it is no part of a
                  // type's name.
                  if (isGold) word.pop_back();
                  // Comes before the lookup because "all" is no type. For things, quality rises
                  // with the place in the list: the third, if not golden, gets 60 + 37 * 2 = 134.
                  if (word == "all")
                      for (double at : {6., 6.1}) tapAt(at, vec2(0.5f, 0.93f));
                  else if (auto type = fromName<items::NftType>(word); !type)
                      throw std::invalid_argument(fmt::format("there is no '{}'", word));
                  else if (items::ItemSubsystem::TypeIsChest(*type)) chest.nftType = *type;
                  else
                      chest.items.push_back({.type = *type,
                                             .level = items::Level::One,
                                             .quality = isGold ? 255 : 60 + 37 * int(chest.items.size())});
              }
              auto* stage =
                  Instantiate(library().get("Scenes/ClaimChest"))->findBelow<chests::ClaimChestSequenceController>();
              // Without cards there is nothing to claim: the stage is shown in a view on the
              // backdrop, and the return leaves out the screen and its tap.
              if (chest.items.empty()) {
                  auto& backdrop = *Instantiate(library().get("Kit/Backdrop"));
                  auto& view = *Instantiate(library().get("Kit/StageView"), &backdrop);
                  view.find<stages::StageView>()->SetLevel(scenes::Level::ClaimChest);
                  stage->Activate();
                  return stage->Preview(chest.nftType);
              }
              auto* screen = Instantiate(library().get("Functions/ClaimChests"))->find<chests::ClaimChestController>();
              // The screen needs its stage before it can animate a chest on it.
              screen->Init(*stage);
              screen->AnimateChest(chest).forget();
              tapAt(2, vec2(0.5f, 0.6f));
          },
          {1280, 720});

}
