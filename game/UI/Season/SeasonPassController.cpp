/*
 * Shows the season pass as a row of levels that scrolls sideways, with the level in the middle
 * drawn large, and lets its rewards be claimed and levels be bought. SeasonPassController copies
 * the subsystem's pass into rows and slots in UpdateLevels, and LateUpdate lays them out again
 * when the scroll offset changes or _arrangedAt was set to -1. The list settles by itself on a
 * level, and everything relies on one relation: an offset of i times the level width puts row i in
 * the middle. Claims and purchases go out to the subsystems and come back as events, which refresh
 * the rows and scroll on.
 */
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
    // The state is left out of the comparison: a reward that was merely claimed keeps its picture,
    // and SetState below does the rest.
    const bool isSame =
        _isShown && slot.type == _slot.type && slot.rewardData == _slot.rewardData && slot.amount == _slot.amount;
    _slot = slot;
    // ClaimReward hands this copy to the subsystem, so the level has to be in it.
    _slot.level = level;
    SetActiveSafe(&object(), slot.type != wire::RewardType::None);
    if (slot.type == wire::RewardType::None) return;
    if (!isSame) {
        _rewardController->Init(slot);
        // Read before LayBare and put back after it, so the text made by Init is kept whatever
        // LayBare does to it.
        auto amount = _rewardController->AmountText();
        _rewardController->LayBare();    // it hangs over the street like everything there
        _rewardController->SetAmountText(std::move(amount));
        _slotText->setFontSize(_letters);
        // Taken while the picture still has its own colour. ShowNear multiplies this value anew at
        // each step; reading the tinted colour back would make it darker and darker.
        _light = _image->color();
    }
    _isShown = true;
    SetState();
}

bool SeasonPassLevelSlotController::CanClaim() const {
    return _slot.state == SlotState::Claimable && (!_slot.premium || _seasonSubsystem->seasonPass().premium);
}

void SeasonPassLevelSlotController::SetState() {
    const bool isLocked = _slot.premium && !_seasonSubsystem->seasonPass().premium;
    // Without the pass a claimable premium reward is drawn as Default, yet its button below still
    // goes by the real state: pressing it is the way to the offer of the pass.
    const auto state = isLocked ? SlotState::Default : _slot.state;
    _rewardController->SetClaimState(wire::RewardClaimState(int(state)));
    _rewardController->findBelow<Button>()->setInteractable(_slot.state == SlotState::Claimable);
    if (auto* color = _stateFontColors.find(state)) _slotText->setColor(*color);
}

void SeasonPassLevelSlotController::ShowNear(float share, float far) {
    // With the defaults the picture goes from 0.45 of its size at share 0 to full size at share 1.
    _picture->transform().setLocalScale(vec3(glm::mix(_small, 1.f, share)));
    _picture->setAtY(_towardsWay * (1 - share));
    const bool isLocked = _slot.premium && !_seasonSubsystem->seasonPass().premium;
    // ShowAway passes at most 0.4 as far, so with the default 0.2 for a locked reward the dusk
    // reaches 0.6; the cap matters for larger settings.
    _image->setColor(_light * mix(Color{1, 1, 1, 1}, _dusk, std::min(1.f, far + (isLocked ? _lockedDusk : 0))));
    _slotText->setAlpha(share);
    // Gone by share 0.5, so the amount has made way before the name is fully there.
    _amount->setAlpha(std::max(1 - 2 * share, 0.f));
    // Undoes the picture's small scale: 1 / 0.45 is about 2.22, and 2.22 * 0.45 is 1 again.
    _amount->transform().setLocalScale(vec3(1 / _small));    // as large as other letters
    const bool isTaken = _slot.state == SlotState::Claimed;
    _colors->setGrey(isTaken && share <= 0.5f);
    SetActiveSafe(&_tick->object(), isTaken);
    SetActiveSafe(&_lock->object(), isLocked && _slot.state == SlotState::Claimable);
    // Divided by _small for the same reason: 0.6 / 0.45 is 1.33, which within a picture at 0.45
    // comes out as 0.6. In the middle both signs have their full size.
    for (auto* sign : {_tick.get(), _lock.get()})
        sign->transform().setLocalScale(vec3(glm::mix(_smallTick / _small, 1.f, share)));
}

Task<> SeasonPassLevelSlotController::ClaimReward() {
    auto claiming = _claiming.take();
    if (!claiming || _slot.state != SlotState::Claimable) co_return;
    // A copy, because Init may replace _slot while the offer or the claim is awaited.
    const auto slot = _slot;
    // An answer other than Yes ends it here and nothing is claimed. After a Yes the claim follows
    // at once, without a second press.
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

void SeasonPassLevelController::SetScale(float scale) { _stand->transform().setLocalScale(vec3(scale)); }

void SeasonPassLevelController::ShowAway(float levels, float aside, float farthest) {
    // 1 in the middle, 0.5 half a level away, and 0 from one level on, so at most two neighbouring
    // levels are enlarged at once.
    const float near = glm::smoothstep(0.f, 1.f, 1 - std::abs(levels));
    // Dusk begins one level from the middle and is full at farthest - 1. With farthest at 5, a
    // level 2.5 away gets 1.5 / 3 = 0.5.
    const float away = std::abs(levels), far = std::clamp((away - 1) / (farthest - 2), 0.f, 1.f);
    _stand->find<Rect>()->setAtX(aside);
    _number->transform().setLocalScale(vec3(glm::mix(_smallNumber, _largeNumber, near)));
    for (auto* slot : Slots()) slot->ShowNear(near, far * 0.4f);
}

// The brightest is the one that has something to give.
void SeasonPassLevelController::ShowReached(float xp, bool isNext) {
    const bool isReached = xp >= float(_level.xp);
    const bool isWaiting = isReached && CanClaim();
    _disc->setSprite(isWaiting ? _waitingSlot : isReached ? _unlockedSlot : isNext ? _nextSlot : _lockedSlot);
    // The disc pops just when the level turns from not reached to reached. The new value is stored
    // even on the way out, so a level that falls back can pop again later. Levels already reached
    // when first shown pop too, as _isReached starts as false.
    if (std::exchange(_isReached, isReached) || !isReached) return;
    // An earlier pop that still runs would go on writing the same scale.
    killTweens(&_disc->object());
    _disc->transform().setLocalScale(vec3(0.7f));
    tweenLocalScale(_disc->transform(), vec3(1), 0.2f).ease(Ease::OutBack);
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
    // In units per second, seconds, share per second, and parts of a level.
    constexpr float slow = 300, patience = 0.1f, haste = 12, onwards = 0.35f;
    const float seconds = Application::current().deltaTime(), at = offset().x, moved = at - _before;
    // What is measured is movement since the end of the last Update. The step taken below is left
    // out by storing the offset again after it, so settling neither resets _rest nor turns _way.
    _before = at;
    if (moved != 0) _way = moved > 0 ? onwards : -onwards;
    // At 60 frames a second, more than 5 units in a frame count as moving and start the wait over.
    _rest = _isDragged || std::abs(moved) > slow * seconds ? 0 : _rest + seconds;
    const float end = content().width() - rect().width();
    // A width of 0 means BuildLevels hasn't set it yet, and it is divided by below. Beyond either
    // end the list is left to ScrollView.
    if (_rest < patience || _levelWidth <= 0 || at < 0 || at > end) return;
    // _way shifts the rounding towards the last movement: moved forward to 2.2 levels, 2.2 + 0.35
    // rounds to 3, while 2.1 + 0.35 still goes back to 2.
    const float to = std::clamp(std::round(at / _levelWidth + _way) * _levelWidth, 0.f, end);
    if (std::abs(to - at) < 0.5f) _way = 0;
    if (to == at) return;
    // The exponent makes the pace independent of the frame rate; at 60 frames a second about 18%
    // of the remaining way is covered in each. Within half a unit it lands exactly, since this
    // approach alone would not arrive.
    setOffset({std::abs(to - at) < 0.5f ? to : glm::mix(at, to, 1 - std::exp(-haste * seconds)), 0});
    _before = offset().x;
}

// ---- all levels --------------------------------------------------------------------------------------------------
Task<> SeasonPassController::Start() {
    // Rows must exist first: before the start, UpdateLevels returns at once while there are none.
    BuildLevels();
    UpdateLevels();
    auto& pass = _seasonSubsystem->seasonPass();
    auto target = pass.HasUnclaimedRewards() ? pass.GetClaimableLevel() : pass.GetCurrentLevel();
    if (!target) return {};
    constexpr int before = 3;    // one comes along the way
    // For level 10 the list begins with level 7 in the middle and glides on from there; for levels
    // 1 to 4 it begins at the first.
    _scrollRect->setOffset({_width * float(std::max(target->level - 1 - before, 0)), 0});
    ScrollToLevel(target->level);
    return {};
}

void SeasonPassController::Enabled() {
    auto& season = *_seasonSubsystem;
    // Connected for as long as the screen is enabled; Disabled ends the lot, so nothing is
    // connected twice when it comes back.
    _listening.on(season.OnSeasonPassXpUpdated, this, &SeasonPassController::HandleSeasonPassXpUpdated);
    _listening.on(season.OnSeasonPassUpdated, this, &SeasonPassController::UpdateLevels);
    const auto showClaim = [this](bool runs) {
        _pendingContainer->setAlpha(runs ? _claimingAlpha : 1);
        _pendingContainer->setInteractable(!runs);
    };
    _listening.atEnd(season.OnSeasonPassSlotClaimStarted.add(this, [showClaim] { showClaim(true); }));
    _listening.atEnd(season.OnSeasonPassSlotClaimCompleted.add(this, [this, showClaim] {
        showClaim(false);
        LeadOn();
    }));
    _listening.on(_purchaseSubsystem->OnPurchaseUpdated, this, &SeasonPassController::HandlePurchaseCompleted);
    if (!isStarted()) return;
    // A claim may have ended while nobody was listening, which would leave the container dimmed
    // and locked. The rows are refreshed for the same reason.
    showClaim(false);
    UpdateLevels();
}
void SeasonPassController::Disabled() { _listening.end(); }

void SeasonPassController::BuildLevels() {
    auto& levels = _seasonSubsystem->seasonPass().levels;
    // Rows are added but not destroyed. When a season has fewer levels, the surplus is switched
    // off below and kept for later.
    while (_levels.size() < levels.size())
        _levels.push_back(Instantiate<SeasonPassLevelController>(*_levelTemplate, _seasonPassLevelContainer.get()));
    _room = _scrollRect->rect().size();
    // Height decides the size: with the default 824, a room 1030 high gives 1.25, and levels 184
    // wide become 230.
    _scale = std::clamp(_room.y / _height, 0.5f, _largestScale);
    _width = _levelWidth * _scale;
    for (std::size_t i = 0; i < _levels.size(); ++i) {
        SetActiveSafe(&_levels[i]->object(), i < levels.size());
        _levels[i]->SetScale(_scale);
        _levels[i]->find<Rect>()->setWidth(_width);
    }
    // The first and the last one come into the middle too.
    const float beside = (_room.x - _width) / 2;
    _seasonPassLevelContainer->find<Row>()->setPadding({beside, 0, beside, 0});
    _scrollRect->setLevelWidth(_width);
    // No longer equal to the offset, so the next LateUpdate arranges the rows even if nothing was
    // scrolled.
    _arrangedAt = -1;
}

// Whoever is in the middle has more room, so the others stand further out.
void SeasonPassController::Arrange() {
    const float middle = _arrangedAt / _width, room = _middleRoom * _scale;
    // The middle level stays where it is, its neighbours move out by the full room, and those
    // beyond by just as much, which keeps their distances equal.
    auto aside = [&](float level) { return std::clamp(level - middle, -1.f, 1.f) * room; };
    const float last = float(_seasonSubsystem->seasonPass().levels.size()) - 1;
    // About how many levels fit between the middle and the edge: in a room 1840 wide at scale 1,
    // (920 - 116) / 184 + 0.2 is roughly 4.57.
    const float farthest = (_room.x / 2 - room) / _width + 0.2f;
    for (std::size_t i = 0; i < _levels.size(); ++i) {
        const float away = float(i) - middle, at = _room.x / 2 + away * _width + aside(float(i));
        _levels[i]->ShowAway(away, aside(float(i)), farthest);
        // Fades over a quarter of a level's width, on the left from the row names and on the right
        // from the edge. At width 184, a level 23 units past the names has an alpha of 0.5.
        _levels[i]->SetAlpha(std::clamp(std::min(at - _rowNames, _room.x - _edge - at) / (_width / 4), 0.f, 1.f));
    }

    // The bar begins one level before the first, as LevelsReached starts at -1, and ends at the
    // last. Both ends and the fill are moved aside like the rows, so the fill meets the discs. Ten
    // levels of 184, the first in the middle, half a level reached: from is -300, the fill stands
    // at 92 + 58 = 150 and the end at 1772, so the value is 450 / 2072, about 0.22.
    const float reached = LevelsReached(_xp), from = aside(-1) - _width;
    const float end = last * _width + aside(last);
    auto& way = *_progressSlider->find<Rect>();
    way.setAtY(_levels.front()->NumberHeight() * _scale);
    way.setMargin({_room.x / 2 + from, 0, std::max(_room.x / 2 - aside(last), 0.f), 0});
    _progressSlider->setValue((reached * _width + aside(reached) - from) / (end - from));
}

void SeasonPassController::LateUpdate() {
    if (!isStarted() || _levels.empty()) return;
    // A new size of the room changes scale, width and padding, and BuildLevels also resets
    // _arrangedAt, so the check below lets this frame through.
    if (_scrollRect->rect().size() != _room) BuildLevels();
    const float at = _scrollRect->offset().x;
    if (std::exchange(_arrangedAt, at) == at) return;
    Arrange();
    ShowFoot(at / _width);
    const float toLast = float(_seasonSubsystem->seasonPass().levels.size()) - 1 - at / _width;
    constexpr float near = 3;
    // Three or more levels from the last one the prize has its plain size; at 1.5 levels the share
    // is 0.5, which with the default gives 1.1.
    const float share = glm::smoothstep(0.f, 1.f, 1 - toLast / near);
    _grandPrize->transform().setLocalScale(vec3(glm::mix(1.f, _largestPrize, share)));
}

void SeasonPassController::ShowFoot(float middle) {
    const auto last = _seasonSubsystem->seasonPass().levels.size() - 1;
    const auto nearest = std::min(std::size_t(std::lround(std::max(middle, 0.f))), last);
    // 1 on a level and 0 halfway between two, so the foot passes to another level while it can't
    // be seen. At 2.25 it belongs to index 2 with an alpha of 0.5.
    const float near = 1 - 2 * std::abs(middle - float(nearest));
    _foot->setAlpha(std::max(near, 0.f));
    SetActiveSafe(&_claim->object(), _levels[nearest]->CanClaim());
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
    int waiting = 0;
    for (auto& row : _levels)
        for (auto* slot : row->Slots()) waiting += slot->CanClaim();
    SetActiveSafe(_premiumLock, !pass.premium);
    _claimText->SetRef(waiting > 1 ? _claimAllLabel : _claimLabel);
    // While the experience is still running up, that tween calls ShowXP itself; setting the final
    // value here would make it jump ahead.
    if (!isTweening(this)) ShowXP(float(pass.currentXP));
    ShowPrice();
    ShowGrandPrize();
}

// From what was claimed to what still waits; and then to the level one plays for.
void SeasonPassController::LeadOn() {
    auto& pass = _seasonSubsystem->seasonPass();
    if (auto next = pass.HasUnclaimedRewards() ? pass.GetClaimableLevel() : pass.GetCurrentLevel())
        ScrollToLevel(next->level);
}

Task<> SeasonPassController::ClaimAll() {
    co_await scope.join();
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    // By index, since a refresh during the wait can add rows and would invalidate iterators into
    // _levels.
    for (std::size_t i = 0; i < _levels.size(); ++i)
        for (auto* slot : _levels[i]->Slots()) {
            // Premium rewards without the pass fail this check, so claiming in bulk skips them
            // instead of offering the pass for each.
            if (!slot->CanClaim()) continue;
            co_await slot->ClaimReward();
            if (slot->CanClaim()) co_return;    // it was refused, and says so
        }
}

// Levels stand at equal distances, whatever they take: 0 is the first one, 0.5 halfway to the second.
float SeasonPassController::LevelsReached(float xp) const {
    auto& levels = _seasonSubsystem->seasonPass().levels;
    float from = 0;
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const float to = float(levels[i].xp);
        // With levels at 100, 300 and 600: 0 gives -1, 50 gives -0.5, 200 gives 0.5. The lower
        // bound of 1 keeps two levels with the same experience from dividing by zero.
        if (xp < to) return float(i) - 1 + std::clamp((xp - from) / std::max(to - from, 1.f), 0.f, 1.f);
        from = to;
    }
    return float(levels.size()) - 1;
}

void SeasonPassController::ShowXP(float xp) {
    _xp = xp;
    auto& pass = _seasonSubsystem->seasonPass();
    // The first level that takes more than xp is the one played for; exactly its number already
    // counts as reached. This needs levels in ascending order.
    auto current = std::ranges::find_if(pass.levels, [&](auto& level) { return xp < float(level.xp); });
    for (auto& row : _levels)
        row->ShowReached(xp, current != pass.levels.end() && row->Level().level == current->level);
    // The long bar is filled in Arrange from _xp, so the rows have to be arranged again though the
    // list stands still.
    _arrangedAt = -1;

    const bool isCompleted = current == pass.levels.end();
    SetActiveSafe(_completed, isCompleted);
    SetActiveSafe(_way, !isCompleted);
    if (isCompleted) return;
    const int before = current == pass.levels.begin() ? 0 : std::prev(current)->xp;
    // Bar and text count from the level before: with levels at 100 and 300, 200 shows a half and
    // "100/200".
    _levelSlider->setValue((xp - float(before)) / float(std::max(current->xp - before, 1)));
    _nextLevel->SetSubstitution("{level}", std::to_string(current->level));
    _nextLevel->Translate();
    _requiredXPText->setText(fmt::format("<b>{}</b>/{}", culture().format(int(std::lround(xp)) - before, "N0"),
                                         culture().format(current->xp - before, "N0")));
}

void SeasonPassController::ScrollToLevel(int level) {
    // A level without an active row is ignored. Numbers are taken to run from 1 without gaps, so
    // level n stands at n - 1 widths.
    if (level < 1 || !GetControllerByLevel(level)) return;
    auto list = _scrollRect;
    // A scroll that is still under way would pull the list towards its own target.
    killTweens(list.get());
    tweenTo([list] { return list->offset().x; }, [list](float at) { list->setOffset({at, 0}); },
            _width * float(level - 1), 1)
        .ease(Ease::InOutQuad)
        .target(list.get());
}

// What one plays for: of the last level's rewards, the one for who has the pass.
void SeasonPassController::ShowGrandPrize() {
    auto& levels = _seasonSubsystem->seasonPass().levels;
    if (levels.empty()) return;
    auto& last = levels.back();
    const bool hasPremium = last.premiumSlot.type != wire::RewardType::None;
    _grandPrizeReward->Init(hasPremium ? last.premiumSlot : last.freeSlot);
    _grandPrizeReward->LayBare();
    _grandPrizeName->setText(_grandPrizeReward->GetName());
    _grandPrizeLevel->SetSubstitution("{level}", std::to_string(last.level));
    _grandPrizeLevel->Translate();
}
void SeasonPassController::LeadToGrandPrize() { ScrollToLevel(int(_seasonSubsystem->seasonPass().levels.size())); }

Task<> SeasonPassController::HandleSeasonPassXpUpdated() {
    co_await scope.join();
    co_await _moving.newest();
    // An earlier run-up is stopped where it is. The new one starts from _xp as shown, so two gains
    // in a row look like one movement.
    killTweens(this);
    co_await tweenTo([this] { return _xp; }, [this](float xp) { ShowXP(xp); },
                     float(_seasonSubsystem->seasonPass().currentXP), _sliderAnimationSetting.duration)
        .ease(_sliderAnimationSetting.easing)
        .target(this);
    // After the run-up, so that claims, price and labels change when the bar has arrived.
    UpdateLevels();
}

// ---- the next level, for money or crystals -----------------------------------------------------------------------
std::optional<iap::ShopVariant> SeasonPassController::LevelVariant() const {
    auto products = _purchaseSubsystem->GetProductsByType(_productType);
    // No product, or one without variants, yields nothing; ShowPrice then hides the button and
    // BuyLevel does nothing.
    if (products.empty()) return {};
    auto variants = _purchaseSubsystem->GetShopVariantsFromProduct(products.front());
    return variants.empty() ? std::nullopt : std::optional(variants.front());
}

void SeasonPassController::ShowPrice() {
    auto variant = LevelVariant();
    auto* dialog = _unlockButton->find<kit::OnlyWith>();
    // An OnlyWith on the button is optional, but if there is one, its condition has to be met as
    // well.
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
    // Other products and unfinished purchases are reported here too and don't concern the pass.
    if (status != iap::PurchaseStatus::Finished || purchase.productIdentifier.type != _productType) co_return;
    co_await _seasonSubsystem->KeepUp();
    co_await HandleSeasonPassXpUpdated();
    LeadOn();
}

// ---- the screen --------------------------------------------------------------------------------------------------
Task<> SeasonPassFunctionController::Start() {
    _seasonSubsystem->OnSeasonPassUpdated.add(this, &SeasonPassFunctionController::ShowBadges);
    _questSubsystem->OnQuestsLoaded.add(this, &SeasonPassFunctionController::ShowBadges);
    _seasonPassTabController->OnKeyChange.add(this, &SeasonPassFunctionController::HandleKeyChange);
    // The events tell of changes to come, so the present badges and page are set by hand once.
    ShowBadges();
    HandleKeyChange(_seasonPassTabController->GetCurrentKey());
    return {};
}

void SeasonPassFunctionController::Destroyed() {
    // The instancer may already be gone when the screen is destroyed.
    if (auto* spawner = ui::UIInstancer::Instance()) spawner->StopPreviewSeasonPass();
}

void SeasonPassFunctionController::ShowBadges() {
    SetActiveSafe(_passNotificationBadge, _seasonSubsystem->seasonPass().HasUnclaimedRewards());
    SetActiveSafe(_questNotificationBadge, _questSubsystem->HasClaimableQuests());
}

void SeasonPassFunctionController::HandleKeyChange(SeasonPassTab key) {
    // One pass over the pages switches the chosen one on and the others off, so no earlier key has
    // to be remembered.
    for (auto& [tab, page] : _pages) SetActiveSafe(page, tab == key);
    SetActiveSafe(_seasonEnd, key != SeasonPassTab::Quests);
}

}
