/*
 * Keeps the player's heroes as shared objects and carries changes to them to the server and back.
 * Both loads and answers reach the held objects through Take, so whoever holds a pointer sees the
 * new values without fetching it again. The methods that change something ask the server first,
 * touch the held heroes once it has answered, and then raise their event, so that listeners find
 * the new state. All of them but Rename catch RpcException and show it to the player.
 */
#include "game/Core/Armory/HeroesSubsystem.h"

#include "engine/base/Enums.h"
#include "engine/localization/LocalizationSettings.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::heroes {

DATA_ASSET(HeroesSubsystem, communication::PlayerStore)

using player::playerMessages;

// ---- loading
Task<> HeroesSubsystem::Read() {
    auto owned = co_await Newest([this] { return ReadAll(); });
    // The definitions have to be in place before the heroes, because Take looks up each hero's
    // definition while it stores him.
    SetDefinitions(owned.definitions);
    // Heroes missing from the answer leave the list, but the objects live on for as long as
    // somebody still holds their shared_ptr.
    std::erase_if(_heroes, [&](auto& held) {
        return std::ranges::find(owned.heroes, held->id, &Hero::id) == owned.heroes.end();
    });
    for (auto& hero : owned.heroes) Take(hero);
}

Task<HeroesSubsystem::Owned> HeroesSubsystem::ReadAll() {
    constexpr int pageSize = 50;
    // Mercenaries and the other heroes come from two calls and are joined into one list. Read
    // drops every held hero that isn't in it, so leaving out either call would remove all of its
    // heroes.
    Owned owned{co_await rpc().ReadAllMercenarys(pageSize), {}};
    auto unique = co_await rpc().ReadAllHeroes(pageSize);
    owned.heroes.insert(owned.heroes.end(), unique.begin(), unique.end());
    owned.definitions = co_await rpc().ReadAllHeroDefinitions();
    co_return owned;
}

void HeroesSubsystem::SetDefinitions(const std::vector<HeroDefinition>& definitions) {
    // Clearing the map doesn't pull a definition away from a hero who points to it: he shares
    // ownership, and keeps the old one until Take finds him a new one.
    _heroDefinitions.clear();
    for (auto& definition : definitions)
        if (!_heroDefinitions.contains(definition.heroType))
            _heroDefinitions.set(definition.heroType, std::make_shared<const HeroDefinition>(definition));
}

// As the server tells it, into the object that everybody holds.
std::shared_ptr<Hero> HeroesSubsystem::Take(const Hero& hero) {
    auto held = GetHeroById(hero.id);
    if (held) held->ApplyChanges(hero);
    else _heroes.push_back(held = std::make_shared<Hero>(hero));
    // For a kind without a definition the pointer isn't overwritten with null here.
    if (auto definition = GetHeroDefinitionByType(hero.heroType)) held->definition = definition;
    return held;
}

// ---- reading
std::shared_ptr<Hero> HeroesSubsystem::GetHeroById(const std::string& heroId) const {
    auto found = std::ranges::find(_heroes, heroId, [](auto& hero) { return hero->id; });
    return found != _heroes.end() ? *found : nullptr;
}

std::shared_ptr<const HeroDefinition> HeroesSubsystem::GetHeroDefinitionByType(HeroType heroType) const {
    auto* definition = _heroDefinitions.find(heroType);
    return definition ? *definition : nullptr;
}

std::optional<Hero> HeroesSubsystem::GetNewHero(HeroType heroType) const {
    auto definition = GetHeroDefinitionByType(heroType);
    if (!definition) return {};
    // The id "-1" is a placeholder, and the hero is a plain value that isn't put into the held
    // list, so GetHeroById doesn't find him through this call.
    return Hero{.id = "-1", .level = 1, .type = definition->class_, .heroType = heroType, .definition = definition};
}

bool HeroesSubsystem::IsMercenary(HeroType heroType) const { return std::ranges::count(_mercenaryTypes, heroType) > 0; }
bool HeroesSubsystem::HeroIsUsed(const std::string& heroId) const {
    return !_armorySubsystem->GetArmoryPawnsByHeroId(heroId).empty();
}

std::string HeroesSubsystem::GetHeroName(const Hero& hero) const {
    // A hero without a kind has no name to fall back on, so his own is returned even when it is
    // empty.
    if (!hero.name.empty() || hero.heroType == HeroType::None) return hero.name;
    return localization::translated(fmt::format("Heroes/{}", nameOf(hero.type)));
}

// ---- changing
void HeroesSubsystem::FirePawnsChanged(const std::string& heroId) const {
    // Raised after the hero has changed, so that whoever shows a pawn he leads reads the new
    // values.
    for (auto& [armory, pawn] : _armorySubsystem->GetArmoryPawnsByHeroId(heroId))
        _armorySubsystem->FirePawnChangedEvent(pawn);
}

Task<std::shared_ptr<Hero>> HeroesSubsystem::CreateMercenary(HeroType heroType) {
    try {
        auto hired = Take(co_await Tell(rpc().RecruitMercenary(heroType)));
        // The new hero is already in the list; the reload is awaited so that the event comes after
        // it. The local pointer keeps him alive meanwhile.
        co_await ToPromise(KeepUp());
        OnMercenaryAdded(hired);
        co_return hired;
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return nullptr;
}

// There is no catch here, so a refusal reaches the caller, and neither Take nor the event happens.
// An empty id returns without asking the server. The strings are taken by value because the
// coroutine needs them after it has been suspended.
Task<> HeroesSubsystem::Rename(std::string heroId, std::string newName) {
    if (heroId.empty()) co_return;
    OnHeroRenamed(Take(co_await Tell(rpc().RenameHero(heroId, std::move(newName)))));
}

Task<std::optional<Hero>> HeroesSubsystem::ApplyRunestones(std::string heroId, int runeStones) {
    try {
        auto hero = Take(co_await Tell(rpc().ApplyRunestones(heroId, runeStones)));
        // The profile is awaited before the event, whereas the other methods here let its refresh
        // run on by itself.
        co_await ToPromise(_profileSubsystem->KeepUp());
        OnRunestonesApplied(hero);
        // The caller gets a copy, which later loads don't change.
        co_return *hero;
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return std::nullopt;
}

Task<> HeroesSubsystem::LevelUpHero(std::string heroId) {
    try {
        auto answer = co_await Tell(rpc().LevelUpHero(heroId));
        // The answer brings the whole hero, so no reload is needed before the pawns and listeners
        // are told.
        auto hero = Take(answer.hero);
        FirePawnsChanged(heroId);
        OnHeroLevelUp(hero);
        analytics::LogEvent(analytics::EventHeroLevelUp, {{analytics::ParameterLevel, answer.hero.level}});
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
}

Task<> HeroesSubsystem::BreakthroughHero(std::string heroId) {
    try {
        // The same call as in LevelUpHero, but its hero isn't taken over at once: the payment may
        // still be pending, and the new state comes with the reload further down.
        auto answer = co_await Tell(rpc().LevelUpHero(heroId));
        // An empty transaction id means there is nothing to wait for. Of the statuses only Error
        // counts as a failure; it throws past the reload and the event into the last handler.
        if (!answer.transactionId.empty()
            && co_await _notificationSubsystem->WaitForTx(answer.transactionId) == wire::TransactionStatus::Error)
            throw std::runtime_error("the payment of the breakthrough failed");
        co_await ToPromise(KeepUp());
        FirePawnsChanged(heroId);
        // The reload may have dropped the hero, and then there is nobody to announce.
        if (auto hero = GetHeroById(heroId)) OnHeroBreakthrough(hero);
        _profileSubsystem->KeepUp().forget();
        analytics::LogEvent(analytics::EventHeroBreakthrough, {{analytics::ParameterLevel, answer.hero.level}});
    } catch (const wire::RpcException&) {
        playerMessages().ShowErrorMessage(std::current_exception());
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        // Cancelled is rethrown before this handler, so that stopping the task isn't shown as a
        // failed payment. What arrives here is logged with its cause, while the player sees a
        // translated general message.
        logFailure(std::current_exception());
        playerMessages().ShowErrorMessage(std::make_exception_ptr(
            wire::RpcException(localization::translated("Heroes/BreakthroughFailed"), wire::ErrorCode::Generic)));
    }
}

Task<std::optional<wire::ResetHeroResponse>> HeroesSubsystem::ResetHero(std::string heroId, bool dryRun) {
    try {
        // A dry run hands the answer straight back: no held hero changes and no event is raised.
        if (dryRun) co_return co_await rpc().ResetHero(heroId, true);
        auto hero = Take((co_await Tell(rpc().ResetHero(heroId, false))).hero);
        analytics::LogEvent(analytics::EventHeroRecycle);
        _profileSubsystem->KeepUp().forget();
        // A real reset returns nullopt whether it worked or not; this event is what tells success.
        OnHeroUpdate(hero);
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return std::nullopt;
}

Task<> HeroesSubsystem::DismissMercenary(std::string heroId) {
    try {
        // The pawns are resigned first, and if that throws, the dismissal isn't requested. If the
        // dismissal itself is refused, the hero stays in the list, but his pawns have already been
        // resigned.
        co_await _armorySubsystem->ResignPawnsByHeroId(heroId);
        co_await Tell(rpc().DismissMercenary(heroId));
        std::erase_if(_heroes, [&](auto& hero) { return hero->id == heroId; });
        _armorySubsystem->KeepUp().forget();    // somebody may just have taken him in
        _profileSubsystem->KeepUp().forget();
        OnDismissMercenary(heroId);
    } catch (const wire::RpcException&) { playerMessages().ShowErrorMessage(std::current_exception()); }
}

}
