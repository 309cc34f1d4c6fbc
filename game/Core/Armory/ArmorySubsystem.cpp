/*
 * Holds the player's armies by type and changes them through the server. A change sends a copy of
 * a pawn, waits for the answer, and only then writes to _armies, takes over the server's messages
 * and raises events, so a refused change leaves the army as it was. Strength, free places and worn
 * things aren't stored but worked out from _armies at each question. Since every change waits, an
 * army may be different afterwards: pawns are looked up again by id, and callers that read before
 * they write should hold a turn from MyTurn.
 */
#include "game/Core/Armory/ArmorySubsystem.h"

#include "game/Core/Items/Beneficiary.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::armory {

DATA_ASSET(ArmorySubsystem, communication::PlayerStore)

using player::playerMessages;

void ArmorySubsystem::Setup() {
    PlayerStore::Setup();
    // The item subsystem asks back through this whenever it needs to know, so it gets the army of
    // the current mode and no stale list.
    _itemSubsystem->setEquippedItems([this] { return GetEquippedItems(); });
    auto& beneficiary = Application::current().get<items::Beneficiary>();
    beneficiary.wear = [this](const std::vector<items::Item>& things) {
        // Nobody waits for PutOn here; it shows a refusal to the player itself.
        if (auto fittings = Improving(things); !fittings.empty()) PutOn(std::move(fittings)).forget();
    };
    beneficiary.of = [this](const std::vector<items::Item>& things) {
        std::vector<items::Beneficiary::Gain> gains;
        // The same reckoning as in wear, but nothing is put on. A fitting whose hero isn't found
        // is left out.
        for (auto& fitting : Improving(things))
            if (const auto hero = _heroesSubsystem->GetHeroById(fitting.pawn.heroId))
                gains.push_back({_heroesSubsystem->GetHeroName(*hero),
                                 fitting.after.values.ancientPower - fitting.before.values.ancientPower,
                                 fitting.Gains()});
        // The greatest rise in power comes first; equal ones keep the order of the fittings.
        std::ranges::stable_sort(gains, std::greater(), &items::Beneficiary::Gain::power);
        return gains;
    };
    // Both functions above hold this, so a fresh Beneficiary takes their place before they could
    // outlive it.
    _listening.atEnd([] {
        auto& here = Application::current();
        here.get<items::Beneficiary>() = items::Beneficiary(here);
    });
    _listening.atEnd(
        server().OnItemLost.add(this, [this](const wire::ItemNotification& lost) { HandleItemLost(lost.item.nft); }));
    _listening.atEnd(server().OnItemsUpdated.add(this, [this](const wire::ItemsNotification& news) {
        for (auto& [type, item] : news.items)
            if (type == wire::UpdateType::Lost) HandleItemLost(item.nft);
    }));
}

// The server takes it off whoever wears it.
void ArmorySubsystem::HandleItemLost(const std::string& nftId) {
    // The first hit ends the search: KeepUp is called once, however many pawns or armies wear the
    // thing.
    for (auto& [type, army] : _armies)
        for (auto& pawn : army.pawns)
            for (auto& [slot, worn] : pawn.equipment)
                if (worn == nftId) return KeepUp().forget();
}

void ArmorySubsystem::CleanUp() {
    // The mode goes back to Ranked too, or the next player would begin with the army that was open
    // last.
    _armies.clear();
    _movedPawn.reset();
    _armoryType = ArmoryType::Ranked;
}

// ---- loading
Task<> ArmorySubsystem::Read() {
    // Both answers must be there before either army is stored: if the second request fails, the
    // first army isn't replaced either.
    auto armies = co_await Newest([this] { return ReadAll(); });
    Store(ArmoryType::Ranked, std::move(armies.ranked));
    Store(ArmoryType::BattleTowerAttack, std::move(armies.tower));
    // These figures count the core only, hence false for the support.
    for (auto [name, type] :
         {std::pair("ranked_ap", ArmoryType::Ranked), {"battle_tower_ap", ArmoryType::BattleTowerAttack}})
        analytics::SetUserProperty(name, std::to_string(GetCurrentArmoryAp(type, false)));
}

Task<ArmorySubsystem::Armies> ArmorySubsystem::ReadAll() {
    auto ranked = co_await rpc().ReadAllArmoryPawns(ArmoryType::Ranked);
    co_return {std::move(ranked), co_await rpc().ReadAllArmoryPawns(ArmoryType::BattleTowerAttack)};
}

// An answer that can't be read is a failure like others: an army would seem empty.
Task<> ArmorySubsystem::LoadData() {
    try {
        co_await Read();
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        // Read has stored nothing when its requests fail, so the armies from before stay in use
        // behind the message.
        playerMessages().ShowErrorMessage(std::current_exception());
    }
}

Task<> ArmorySubsystem::LoadData(ArmoryType armoryType) {
    try {
        // Only this army is replaced. Unlike the overload for both, this one raises OnValidate
        // itself.
        Store(armoryType, co_await Newest([this, armoryType] { return rpc().ReadAllArmoryPawns(armoryType); }));
        OnValidate();
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        playerMessages().ShowErrorMessage(std::current_exception());
    }
}

void ArmorySubsystem::Store(ArmoryType armoryType, wire::ReadAllPawnsResponse army) {
    // Messages are grouped by type, and within a type they stay in the server's order. SetMessages
    // sorts the same way, so both ways in give one order.
    std::ranges::stable_sort(army.errors, {}, &ArmoryMessage::messageType);
    _armies.set(armoryType, std::move(army));
}

void ArmorySubsystem::SetMessages(std::vector<ArmoryMessage> messages, ArmoryType armoryType) {
    std::ranges::stable_sort(messages, {}, &ArmoryMessage::messageType);
    // Only the messages are replaced, the pawns stay. Callers therefore change the pawns first, so
    // that whoever hears OnValidate sees pawns and messages that belong together.
    _armies.slot(armoryType).errors = std::move(messages);
    OnValidate();
}

// ---- changing. The screen may have gone on to another army when the answer comes.
static ArmoryPawn newPawn(const heroes::Hero& hero, bool asCore) {
    using enum items::Category;
    // The id is made here and not by the server, so the pawn that is sent and the one that is kept
    // afterwards are the same to every search by id.
    ArmoryPawn pawn{
        .id = Guid::random(Application::current().random()), .heroId = hero.id, .type = hero.type, .isCore = asCore};
    // An empty string stands for a free slot; wornBy skips it.
    for (auto slot : {Head, Chest, Legs, Feet, Weapon}) pawn.equipment.set(slot, "");
    return pawn;
}

Task<std::optional<ArmoryPawn>> ArmorySubsystem::RecruitHero(heroes::Hero hero, bool asCore) {
    // These are turned away without asking the server, and without a message.
    if (hero.type == wire::PawnType::Commander || hero.type == wire::PawnType::None) co_return std::nullopt;
    const auto army = _armoryType;
    const auto pawn = newPawn(hero, asCore);
    try {
        auto answer = co_await Tell(rpc().SaveArmoryPawn(pawn, army));
        // The pawn joins the army before OnPawnRecruited, so a listener finds it there; OnValidate
        // comes last, out of SetMessages.
        _armies.slot(army).pawns.push_back(pawn);
        OnPawnRecruited(pawn);
        SetMessages(std::move(answer.errors), army);
        co_return pawn;
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return std::nullopt;
}

Task<bool> ArmorySubsystem::SavePawns(std::vector<ArmoryPawn> pawns) {
    const auto army = _armoryType;
    try {
        auto answer = co_await Tell(rpc().SavePawns(pawns, army));
        // The answer brings messages but no extraSupport, and Store replaces the whole entry. The
        // old number is therefore read out and carried over, or the extra places would be gone
        // until the next load.
        Store(army, {std::move(pawns), std::move(answer.errors), armyOf(army).extraSupport});
        // Reads both armies back from the server. LoadData deals with its own failure, so the save
        // still counts as done and the army stored above stays.
        co_await LoadData();
        OnPawnsSaved();
        OnValidate();
        co_return true;
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return false;
}

// The common way for Change, TakeOff and PutOn. A failure leaves through the co_await before
// anything is touched, and is the caller's to handle.
Task<> ArmorySubsystem::Save(ArmoryPawn pawn, ArmoryType army) {
    auto answer = co_await Tell(rpc().SaveArmoryPawn(pawn, army));
    auto& pawns = _armies.slot(army).pawns;
    // Searched only after the answer, since the vector may have grown or shrunk during the wait
    // and an older iterator would be dead. A pawn that isn't there is added at the end.
    auto place = std::ranges::find(pawns, pawn.id, &ArmoryPawn::id);
    if (place == pawns.end()) pawns.push_back(pawn);
    else *place = pawn;
    SetMessages(std::move(answer.errors), army);
    OnPawnChanged(pawn);
}

Task<> ArmorySubsystem::Change(ArmoryPawn pawn, bool moved) {
    co_await Save(pawn, _armoryType);
    if (!moved) co_return;
    // Set before the event, so that a listener can already read movedPawn.
    _movedPawn = pawn;
    OnPawnMoved(pawn);
}

Task<> ArmorySubsystem::Resign(ArmoryPawn pawn, ArmoryType armoryType) {
    auto answer = co_await Tell(rpc().DeleteArmoryPawn(pawn, armoryType));
    // The server goes first: if it refuses, the pawn stays in the army and no event is raised.
    std::erase_if(_armies.slot(armoryType).pawns, [&](auto& held) { return held.id == pawn.id; });
    SetMessages(std::move(answer.errors), armoryType);
    OnPawnResigned(pawn);
}

Task<> ArmorySubsystem::ResignPawnsByHeroId(std::string heroId) {
    // The loop runs over a map of copies, so Resign may erase from the armies meanwhile. It takes
    // one pawn for each army, the first with that hero.
    for (auto& [army, pawn] : GetArmoryPawnsByHeroId(heroId)) co_await Resign(pawn, army);
}

Task<> ArmorySubsystem::UnequipItem(std::string nftId) {
    // Looks only in the army of the current mode. The pawn is a copy, so the one in the army keeps
    // the item until the server has agreed.
    for (auto pawn : pawns())
        for (auto& [slot, item] : pawn.equipment)
            if (item == nftId) {
                item.clear();
                // Leaves at the first wearer: Change may alter the vector that this loop walks
                // through, so the loop must not go on after it.
                co_return co_await Change(pawn, false);
            }
}

Task<> ArmorySubsystem::TakeOff(std::string nftId) {
    const auto armies = _armies;    // they change meanwhile
    for (auto& [army, held] : armies)
        for (auto pawn : held.pawns)
            for (auto& [slot, item] : pawn.equipment)
                if (item == nftId) {
                    item.clear();
                    // The loop goes on, as other armies may hold the item as well. A failure ends
                    // it, and what was saved before that stays saved.
                    co_await Save(pawn, army);
                }
}

Task<std::shared_ptr<void>> ArmorySubsystem::MyTurn() {
    // Waits until nobody holds _changing, then takes it. The caller keeps the pointer until its
    // change is done. Save, Change and Resign take no turn themselves, but PutOn does, so don't
    // await PutOn while holding one.
    co_await While([this] { return bool(_changing); }, 0);
    co_return _changing.take();
}

// ---- what is asked about them
const wire::ReadAllPawnsResponse& ArmorySubsystem::armyOf(ArmoryType armoryType) const {
    // It is static because a reference is returned: an army that isn't loaded gives an empty one
    // that outlives the call.
    static const wire::ReadAllPawnsResponse none;
    auto* army = _armies.find(armoryType);
    return army ? *army : none;
}

bool ArmorySubsystem::HasErrors(ArmoryType armoryType) const {
    auto& messages = GetMessages(armoryType);
    // Only messages of type Error count; an army with other kinds of message has no errors.
    return std::ranges::find(messages, wire::ArmoryMessageType::Error, &ArmoryMessage::messageType) != messages.end();
}

const ArmoryPawn* ArmorySubsystem::GetArmoryPawnByHeroId(const std::string& heroId, ArmoryType armoryType) const {
    auto& pawns = GetPawns(armoryType);
    auto found = std::ranges::find(pawns, heroId, &ArmoryPawn::heroId);
    // The pointer leads into the army's vector, so it mustn't be kept across a change or a
    // co_await.
    return found != pawns.end() ? &*found : nullptr;
}

const ArmoryPawn* ArmorySubsystem::GetArmoryPawnByHeroId(const std::string& heroId) const {
    // The order of _armoryTypes decides: with the one set in the header, the ranked army goes
    // before the tower's.
    for (auto type : _armoryTypes)
        if (auto* pawn = GetArmoryPawnByHeroId(heroId, type)) return pawn;
    return nullptr;
}

Map<ArmoryType, ArmoryPawn> ArmorySubsystem::GetArmoryPawnsByHeroId(const std::string& heroId) const {
    Map<ArmoryType, ArmoryPawn> pawns;
    for (auto type : _armoryTypes)
        if (auto* pawn = GetArmoryPawnByHeroId(heroId, type)) pawns.set(type, *pawn);
    return pawns;
}

std::vector<ArmoryType> ArmorySubsystem::GetArmoryTypesByHero(const std::string& heroId) const {
    std::vector<ArmoryType> types;
    for (auto& [type, pawn] : GetArmoryPawnsByHeroId(heroId)) types.push_back(type);
    return types;
}

std::vector<std::string> ArmorySubsystem::wornBy(const std::vector<ArmoryPawn>& pawns) {
    std::vector<std::string> items;
    for (auto& pawn : pawns)
        for (auto& [slot, item] : pawn.equipment)
            if (!item.empty() && item != "+") items.push_back(item);
    return items;
}
std::vector<std::string> ArmorySubsystem::GetEquippedItems() const { return wornBy(pawns()); }
std::vector<std::string> ArmorySubsystem::GetWornItems() const {
    std::vector<std::string> items;
    // An item worn in two armies is listed twice.
    for (auto& [type, army] : _armies) std::ranges::move(wornBy(army.pawns), std::back_inserter(items));
    return items;
}
bool ArmorySubsystem::ItemIsEquipped(const std::string& nftId) const {
    return std::ranges::count(GetEquippedItems(), nftId) > 0;
}

std::vector<ArmoryPawn> ArmorySubsystem::SortPawns(std::vector<ArmoryPawn> pawns, player::SortKey key,
                                                   player::SortDirection direction) const {
    if (key != player::SortKey::AP && key != player::SortKey::Level) return pawns;
    // The number is worked out once for each pawn and not at every comparison, since ancient power
    // means adding up all the pawn wears.
    std::vector<std::pair<int, ArmoryPawn>> ranked;
    for (auto& pawn : pawns) {
        auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
        // A hero that isn't found counts as level 0.
        ranked.push_back({key == player::SortKey::AP ? GetAncientPower(pawn) : hero ? hero->level : 0, pawn});
    }
    // Descending has a sort of its own instead of a reversal, so that equal pawns keep their order
    // both ways.
    if (direction == player::SortDirection::Ascending)
        std::ranges::stable_sort(ranked, std::less(), &std::pair<int, ArmoryPawn>::first);
    else std::ranges::stable_sort(ranked, std::greater(), &std::pair<int, ArmoryPawn>::first);
    std::ranges::transform(ranked, pawns.begin(), &std::pair<int, ArmoryPawn>::second);
    return pawns;
}

std::string ArmorySubsystem::GetTitle(ArmoryType armoryType) const {
    auto* title = _armoryTitles.find(armoryType);
    return title ? title->GetValue() : "";
}

// ---- how strong they are
items::AttributeSet ArmorySubsystem::attributesOf(const ArmoryPawn& pawn) const {
    return attributesOf(items::GetItems(pawn, *_itemSubsystem), _heroesSubsystem->GetHeroById(pawn.heroId).get());
}
items::AttributeSet ArmorySubsystem::attributesOf(const std::vector<items::Item>& worn,
                                                  const heroes::Hero* hero) const {
    const auto all = items::AggregateAttributes(worn, *_itemSubsystem, _profileSubsystem->profile().currentRank);
    // Without a hero or his definition, the things alone count.
    return hero && hero->definition ? items::AggregateAttributes(all, hero->GetAttributes()) : all;
}
items::Level ArmorySubsystem::countedLevel(items::ItemTypeIdentifier item) const {
    return items::EffectiveLevel(item, _profileSubsystem->profile().currentRank);
}
std::optional<items::Level> ArmorySubsystem::limitOf(const std::vector<items::Item>& worn) const {
    for (auto& item : worn)
        if (const auto own = item.itemType.identifier; countedLevel(own) < own.level) return countedLevel(own);
    return {};
}
int ArmorySubsystem::GetAncientPower(const ArmoryPawn& pawn) const { return attributesOf(pawn).values.ancientPower; }
int ArmorySubsystem::GetCurrentArmoryAp(ArmoryType armoryType, bool includeSupport) const {
    int sum = 0;
    for (auto& pawn : GetPawns(armoryType))
        if (pawn.isCore || includeSupport) sum += GetAncientPower(pawn);
    return sum;
}

// ---- what they may have
int ArmorySubsystem::count(bool isCore) const { return int(std::ranges::count(pawns(), isCore, &ArmoryPawn::isCore)); }
bool ArmorySubsystem::IsSupportFull() const { return count(false) >= maxSupport(); }
// The extra places come from the ranked army whatever the mode is, while count looks at the
// current one: 10 places and 2 extra make 12 for either.
int ArmorySubsystem::maxSupport() const { return _configSubsystem->gameplay().maxPawnsInArmory + extraSupportSlots(); }

const wire::RankingInformation& ArmorySubsystem::rank() const {
    static const wire::RankingInformation none;
    auto* rank = _configSubsystem->server().rankInformation.find(_profileSubsystem->profile().currentRank);
    // An unknown rank gives default values, so cap and minimum can be asked without a check.
    return rank ? *rank : none;
}
int ArmorySubsystem::GetAncientPowerCap() const { return rank().maxAncientPower; }
int ArmorySubsystem::GetAncientPowerMinimum() const { return rank().minAncientPower; }

}
