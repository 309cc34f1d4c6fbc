#include "game/UI/Season/SeasonPassController.h"

#include "engine/base/Collections.h"
#include "engine/motion/TransformTweens.h"
#include "game/Kit/OnlyWith.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Season/SeasonPassUnlock.h"
#include "game/UI/Shop/Paying.h"

namespace tindlewick::seasons {

COMPONENT(SeasonPassLevelSlotController, Component)
COMPONENT(SeasonPassLevelController, Component)
COMPONENT(SeasonPassLevelList, ScrollView)
COMPONENT(SeasonPassController, Component)
COMPONENT(kit::TabController<SeasonPassTab>, Component)
COMPONENT(SeasonPassTabController, kit::TabController<SeasonPassTab>)
COMPONENT(SeasonPassFunctionController, Component)

// ---- a reward ----------------------------------------------------------------------------------------------------
void SeasonPassLevelSlotController::Created() {
    _rewardController->onClick.add(this, [this](auto&) { ClaimReward().forget(); });
}

void SeasonPassLevelSlotController::Init(const SeasonPassLevelSlot& slot, int level) {
    const bool isSame =
        _isShown && slot.type == _slot.type && slot.rewardData == _slot.rewardData && slot.amount == _slot.amount;
    _slot = slot;
    _slot.level = level;
    SetActiveSafe(&object(), slot.type != wire::RewardType::None);
    if (slot.type == wire::RewardType::None) return;
    if (!isSame) _rewardController->Init(slot);
    _isShown = true;
    SetState();
}

bool SeasonPassLevelSlotController::CanClaim() const {
    return _slot.state == SlotState::Claimable && (!_slot.premium || _seasonSubsystem->seasonPass().premium);
}

void SeasonPassLevelSlotController::SetState() {
    const bool isLocked = _slot.premium && !_seasonSubsystem->seasonPass().premium;
    const auto state = isLocked ? SlotState::Default : _slot.state;
    SetActiveSafe(_notificationBadge, CanClaim());
    SetActiveSafe(_lock, isLocked);
    SetActiveSafe(_claimPlace, !isLocked);
    _rewardController->SetClaimState(wire::RewardClaimState(int(state)));
    _rewardController->findBelow<Button>()->setInteractable(_slot.state == SlotState::Claimable);
    if (auto* color = _stateFontColors.find(state)) _slotText->setColor(*color);
}

void SeasonPassLevelSlotController::Present() {
    if (_slot.type == wire::RewardType::None) return;
    _rewardController->Present();
    _slotText->find<Rect>()->setMargin({0, _rewardController->overhang(), 0, 0});
    auto* item = _rewardController->itemController();
    auto* chest = item ? _itemSubsystem->GetChestData(item->itemView()->item.itemType.identifier.type) : nullptr;
    _rewardController->Shine(chest, 2.2f);    // weapons burn by themselves
    SetActiveSafe(&_inside->object(), item);
    if (!item) return;
    if (!chest) {
        auto& rarity = _itemsConfig->GetRarityAppearance(item->itemView()->item.itemType.rarity);
        _inside->setColor(rarity.fontColor);
        return _inside->SetRef(rarity.singularName);
    }
    auto best = items::Rarity::Common;
    for (auto& [rarity, chance] : chest->rarities)
        if (chance > 0) best = std::max(best, rarity);
    _inside->SetSubstitution("{amount}", std::to_string(chest->itemAmount));
    auto rarity = _itemsConfig->GetRarityAppearance(best).singularName.GetValue();
    if (!rarity.empty()) rarity[0] = char(std::tolower(static_cast<unsigned char>(rarity[0])));    // in a sentence
    _inside->SetSubstitution("{rarity}", std::move(rarity));
    _inside->Translate();
}

Task<> SeasonPassLevelSlotController::ClaimReward() {
    auto claiming = _claiming.take();
    if (!claiming || _slot.state != SlotState::Claimable) co_return;
    const auto slot = _slot;
    if (slot.premium && !_seasonSubsystem->seasonPass().premium
        && co_await OfferPremiumPass() != popups::PopupResult::Yes)
        co_return;
    co_await _seasonSubsystem->ClaimSlotReward(slot);
}

// ---- a level -----------------------------------------------------------------------------------------------------
void SeasonPassLevelController::Init(const SeasonPassLevel& level) {
    _level = level;
    _slotLevelText->setText(std::to_string(level.level));
    _premiumSlotController->Init(level.premiumSlot, level.level);
    _freeSlotController->Init(level.freeSlot, level.level);
}

void SeasonPassLevelController::SetScale(float scale) {
    for (auto& slot : {_premiumSlotController, _freeSlotController}) slot->transform().setLocalScale(vec3(scale));
}

// The brightest is the one that has something to give.
void SeasonPassLevelController::ShowReached(float xp, bool isNext) {
    const bool isReached = xp >= float(_level.xp);
    const bool isWaiting = isReached && std::ranges::any_of(Slots(), [](auto* slot) { return slot->CanClaim(); });
    _disc->setSprite(isWaiting ? _waitingSlot : isReached ? _unlockedSlot : isNext ? _nextSlot : _lockedSlot);
    const float size = isWaiting ? _waitingSize : 1;
    if (!isTweening(&_disc->object())) _disc->transform().setLocalScale(vec3(size));
    if (std::exchange(_isReached, isReached) || !isReached) return;
    killTweens(&_disc->object());
    _disc->transform().setLocalScale(vec3(0.7f));
    tweenLocalScale(_disc->transform(), vec3(size), 0.2f).ease(Ease::OutBack);
}

// ---- the list ----------------------------------------------------------------------------------------------------
void SeasonPassLevelList::OnBeginDrag(PointerEvent& event) {
    _isDragged = true;
    ScrollView::OnBeginDrag(event);
}
void SeasonPassLevelList::OnEndDrag(PointerEvent& event) {
    _isDragged = false;
    ScrollView::OnEndDrag(event);
}

// On in the direction in which it was moved, once it has nearly come to rest.
void SeasonPassLevelList::Update() {
    constexpr float slow = 300, patience = 0.1f, haste = 12, onwards = 0.35f;
    const float seconds = Application::current().deltaTime(), at = offset().x, moved = at - _before;
    _before = at;
    if (moved != 0) _way = moved > 0 ? onwards : -onwards;
    _rest = _isDragged || std::abs(moved) > slow * seconds ? 0 : _rest + seconds;
    const float end = content().width() - rect().width();
    if (_rest < patience || _levelWidth <= 0 || at < 0 || at > end) return;
    const float to = std::clamp(std::round(at / _levelWidth + _way) * _levelWidth, 0.f, end);
    if (std::abs(to - at) < 0.5f) _way = 0;
    if (to == at) return;
    setOffset({std::abs(to - at) < 0.5f ? to : glm::mix(at, to, 1 - std::exp(-haste * seconds)), 0});
    _before = offset().x;
}

// ---- all levels --------------------------------------------------------------------------------------------------
Task<> SeasonPassController::Start() {
    BuildLevels();
    UpdateLevels();
    auto& pass = _seasonSubsystem->seasonPass();
    auto target = pass.HasUnclaimedRewards() ? pass.GetClaimableLevel() : pass.GetCurrentLevel();
    // One sees where one stands, and is led from there to what waits; both at once, if there is room.
    const auto current = pass.GetCurrentLevel();
    if (current) _scrollRect->setHorizontalPosition(PositionOf(current->level, true));
    ShowAhead();
    if (target) {
        const int free = _columns - _aheadColumns, reached = current ? current->level : target->level;
        constexpr int ahead = 2;    // one wants to know what comes next
        ScrollTo(PositionOf(std::min(target->level, std::max(reached + ahead - free + 1, 1)), false));
    }
    _scrollRect->onValueChanged.add(this, [this](vec2) { ShowAhead(); });
    return {};
}

void SeasonPassController::Enabled() {
    auto& season = *_seasonSubsystem;
    _listening.on(season.OnSeasonPassXpUpdated, this, &SeasonPassController::HandleSeasonPassXpUpdated);
    _listening.on(season.OnSeasonPassUpdated, this, &SeasonPassController::UpdateLevels);
    const auto showClaim = [this](bool runs) {
        _pendingContainer->setAlpha(runs ? _claimingAlpha : 1);
        _pendingContainer->setInteractable(!runs);
    };
    _listening.atEnd(season.OnSeasonPassSlotClaimStarted.add(this, [showClaim] { showClaim(true); }));
    _listening.atEnd(season.OnSeasonPassSlotClaimCompleted.add(this, [showClaim] { showClaim(false); }));
    _listening.on(_purchaseSubsystem->OnPurchaseUpdated, this, &SeasonPassController::HandlePurchaseCompleted);
    if (!isStarted()) return;
    showClaim(false);
    UpdateLevels();
}
void SeasonPassController::Disabled() { _listening.end(); }

void SeasonPassController::BuildLevels() {
    auto& levels = _seasonSubsystem->seasonPass().levels;
    while (_levels.size() < levels.size())
        _levels.push_back(Instantiate<SeasonPassLevelController>(*_levelTemplate, _seasonPassLevelContainer.get()));
    // Whole levels stand beside each other, as many as find room.
    const auto room = _scrollRect->rect().size();
    const float scale = std::clamp((room.y - _numberHeight) / 2 / _rewardHeight, _smallestLevel, _largestLevel);
    _columns = std::max(int(std::lround(room.x / (_levelWidth * scale))), _aheadColumns + 1);
    const float width = room.x / float(_columns);
    for (std::size_t i = 0; i < _levels.size(); ++i) {
        SetActiveSafe(&_levels[i]->object(), i < levels.size());
        _levels[i]->SetScale(scale);
        _levels[i]->find<Rect>()->setWidth(width);
    }
    _scrollRect->setLevelWidth(width);
    _aheadLevel->SetScale(scale);
    _lastLevel->SetScale(scale * std::min(1.f, room.y / _prizeHeight));
    _lastLevel->Slots()[false]->transform().setLocalScale(vec3(1));    // its line is always as high
    _ahead->setWidth(width * float(_aheadColumns) - _peek);
}

SeasonPassLevelController* SeasonPassController::GetControllerByLevel(int level) const {
    for (auto& row : _levels)
        if (row->object().isActiveSelf() && row->Level().level == level) return row.get();
    return nullptr;
}

void SeasonPassController::UpdateLevels() {
    if (!isStarted() && _levels.empty()) return;
    BuildLevels();    // another season may have more
    auto& pass = _seasonSubsystem->seasonPass();
    for (std::size_t i = 0; i < pass.levels.size(); ++i) _levels[i]->Init(pass.levels[i]);
    const auto waiting = [&](bool isPremium) {
        return std::ranges::count_if(_levels, [&](auto& row) { return row->Slots()[isPremium]->CanClaim(); });
    };
    const auto premium = waiting(true), free = waiting(false);
    const bool isMany = premium + free > 1;             // one alone has a button of its own
    SetActiveSafe(_claimPremium, isMany && premium);    // beside the best of what it takes
    SetActiveSafe(_claimFree, isMany && !premium);
    if (!isTweening(this)) ShowXP(float(pass.currentXP));
    ShowPrice();
    _aheadXp = -1;    // the pass may have been bought
    ShowAhead();
}

Task<> SeasonPassController::ClaimAll() {
    co_await scope.join();
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    for (std::size_t i = 0; i < _levels.size(); ++i)
        for (auto* slot : _levels[i]->Slots()) {
            if (!slot->CanClaim()) continue;
            co_await slot->ClaimReward();
            if (slot->CanClaim()) co_return;    // it was refused, and says so
        }
}

// Levels stand at equal distances, whatever they take: the way is measured in levels, from the middle of one to the
// next.
float SeasonPassController::Way(float xp) const {
    auto& levels = _seasonSubsystem->seasonPass().levels;
    float from = 0;
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const float to = float(levels[i].xp);
        if (xp < to) {
            const float share = std::clamp((xp - from) / std::max(to - from, 1.f), 0.f, 1.f);
            return (i ? float(i) - 0.5f + share : share * 0.5f) / float(levels.size());
        }
        from = to;
    }
    return 1;
}

void SeasonPassController::ShowXP(float xp) {
    _xp = xp;
    auto& pass = _seasonSubsystem->seasonPass();
    auto current = std::ranges::find_if(pass.levels, [&](auto& level) { return xp < float(level.xp); });
    for (auto& row : _levels)
        row->ShowReached(xp, current != pass.levels.end() && row->Level().level == current->level);
    _progressSlider->setValue(Way(xp));

    const bool isCompleted = current == pass.levels.end();
    SetActiveSafe(_completed, isCompleted);
    SetActiveSafe(_way, !isCompleted);
    if (isCompleted) return;
    const int before = current == pass.levels.begin() ? 0 : std::prev(current)->xp;
    _levelSlider->setValue((xp - float(before)) / float(std::max(current->xp - before, 1)));
    _nextLevel->SetSubstitution("{level}", std::to_string(current->level));
    _nextLevel->Translate();
    _requiredXPText->setText(fmt::format("<b>{}</b>/{}", culture().format(int(std::lround(xp)) - before, "N0"),
                                         culture().format(current->xp - before, "N0")));
}

/// Of the list: a level stands at its left edge, or in the middle of what nothing covers.
float SeasonPassController::PositionOf(int level, bool toMiddle) const {
    const float content = _scrollRect->content().width(), viewport = _scrollRect->rect().width();
    const float width = content / float(std::max<std::size_t>(_seasonSubsystem->seasonPass().levels.size(), 1));
    const float x = width * float(level - 1 - (toMiddle ? (_columns - _aheadColumns) / 2 : 0));
    return content > viewport ? std::clamp(x / (content - viewport), 0.f, 1.f) : 0;
}

void SeasonPassController::ScrollToLevel(int level, bool toMiddle) {
    if (level >= 1 && GetControllerByLevel(level)) ScrollTo(PositionOf(level, toMiddle));
}
void SeasonPassController::ScrollTo(float to) {
    auto list = _scrollRect;
    killTweens(list.get());
    tweenTo([list] { return list->horizontalPosition(); }, [list](float at) { list->setHorizontalPosition(at); }, to, 1)
        .ease(Ease::InOutQuad)
        .target(list.get());
}

// Whoever opens the pass to claim sees as well what he plays for: the next level, or what waits at the end of the way.
void SeasonPassController::ShowAhead() {
    auto& pass = _seasonSubsystem->seasonPass();
    const auto isCovered = [&](const SeasonPassLevel& level, int covered) {
        auto* row = GetControllerByLevel(level.level);
        const auto list = _scrollRect->rect().onScreen(), own = row ? row->find<Rect>()->onScreen() : Area();
        return own.x + own.width > list.x + list.width - own.width * float(covered) + 2;
    };
    auto shown = pass.Completed() ? std::nullopt : pass.GetCurrentLevel();
    const bool isLast = shown && !isCovered(*shown, _aheadColumns);
    const bool isAhead = shown && isCovered(pass.levels.back(), 0);
    if (isLast) {
        shown = pass.levels.back();    // its large place is for the better one
        if (shown->premiumSlot.type == wire::RewardType::None) std::swap(shown->premiumSlot, shown->freeSlot);
    }
    auto& level = isLast ? *_lastLevel : *_aheadLevel;
    if (isAhead
        && (!_ahead->object().isActiveSelf() || level.Level().level != shown->level || _isLastAhead != isLast
            || _aheadXp != pass.currentXP)) {
        _aheadXp = pass.currentXP;
        _isLastAhead = isLast;
        SetActiveSafe(_lastLight, isLast);
        SetActiveSafe(&_lastLevel->object(), isLast);
        SetActiveSafe(&_aheadLevel->object(), !isLast);
        level.Init(*shown);
        if (isLast) level.Slots()[true]->Present();
        level.ShowReached(float(pass.currentXP), true);
        SetActiveSafe(&_aheadTitle->object(), !isLast);
        SetActiveSafe(&_aheadWay->object(), !isLast);
        for (auto& way : {_aheadWay, _lastWay}) {
            way->SetSubstitution("{xp}", culture().format(shown->xp - pass.currentXP, "N0"));
            way->SetSubstitution("{level}", std::to_string(shown->level));
            way->Translate();
        }
    }
    SetActiveSafe(&_ahead->object(), isAhead);
}
void SeasonPassController::LeadAhead() {
    ScrollToLevel((_isLastAhead ? _lastLevel : _aheadLevel)->Level().level, true);
}

Task<> SeasonPassController::HandleSeasonPassXpUpdated() {
    co_await scope.join();
    co_await _moving.newest();
    killTweens(this);
    co_await tweenTo([this] { return _xp; }, [this](float xp) { ShowXP(xp); },
                     float(_seasonSubsystem->seasonPass().currentXP), _sliderAnimationSetting.duration)
        .ease(_sliderAnimationSetting.easing)
        .target(this);
    UpdateLevels();
}

// ---- the next level, for money or crystals -----------------------------------------------------------------------
std::optional<iap::ShopVariant> SeasonPassController::LevelVariant() const {
    auto products = _purchaseSubsystem->GetProductsByType(_productType);
    if (products.empty()) return {};
    auto variants = _purchaseSubsystem->GetShopVariantsFromProduct(products.front());
    return variants.empty() ? std::nullopt : std::optional(variants.front());
}

void SeasonPassController::ShowPrice() {
    auto variant = LevelVariant();
    auto* dialog = _unlockButton->find<kit::OnlyWith>();
    SetActiveSafe(&_unlockButton->object(),
                  variant && !_seasonSubsystem->seasonPass().Completed() && (!dialog || dialog->isMet()));
    if (!variant) return;
    auto offered = _purchaseSubsystem->GetProductVariantByIdentifier(variant->productIdentifier);
    if (offered) _priceText->setText(culture().format(offered->price.premiumAmount, "N0"));
}

Task<> SeasonPassController::BuyLevel() {
    co_await scope.join();
    auto buying = _buying.take();
    auto variant = LevelVariant();
    if (!buying || !variant) co_return;
    co_await shop::OpenConfirm(*variant);
}

// The pass is read anew before anything is shown: what was bought may be more than one level.
Task<> SeasonPassController::HandlePurchaseCompleted(iap::PendingPurchase purchase, iap::PurchaseStatus status) {
    co_await scope.join();
    if (status != iap::PurchaseStatus::Finished || purchase.productIdentifier.type != _productType) co_return;
    co_await _seasonSubsystem->KeepUp();
    co_await HandleSeasonPassXpUpdated();
    // In the middle: beside it, the level that was bought shows what can be claimed now.
    if (auto current = _seasonSubsystem->seasonPass().GetCurrentLevel()) ScrollToLevel(current->level, true);
}

// ---- the screen --------------------------------------------------------------------------------------------------
Task<> SeasonPassFunctionController::Start() {
    _seasonSubsystem->OnSeasonPassUpdated.add(this, &SeasonPassFunctionController::ShowBadges);
    _questSubsystem->OnQuestsLoaded.add(this, &SeasonPassFunctionController::ShowBadges);
    _seasonPassTabController->OnKeyChange.add(this, &SeasonPassFunctionController::HandleKeyChange);
    ShowBadges();
    HandleKeyChange(_seasonPassTabController->GetCurrentKey());
    return {};
}

void SeasonPassFunctionController::Destroyed() {
    if (auto* spawner = ui::UIInstancer::Instance()) spawner->StopPreviewSeasonPass();
}

void SeasonPassFunctionController::ShowBadges() {
    SetActiveSafe(_passNotificationBadge, _seasonSubsystem->seasonPass().HasUnclaimedRewards());
    SetActiveSafe(_questNotificationBadge, _questSubsystem->HasClaimableQuests());
}

void SeasonPassFunctionController::HandleKeyChange(SeasonPassTab key) {
    for (auto& [tab, page] : _pages) SetActiveSafe(page, tab == key);
    SetActiveSafe(_seasonEnd, key != SeasonPassTab::Quests);
}

}
