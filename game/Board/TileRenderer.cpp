/*
 * Turns a highlight's context into a look for each square and starts them all together. ShowAll
 * hands each look to the tile's TileLook, pulsing if it has a secondary and steady if not, and
 * gathers their promises into one. Compute sorts a square into what is targeted, what can be acted
 * on, or the rest, and stacks the layers for that, where later ones win. AddIndicators puts its
 * dots on top of the stack before it is built.
 */
#include "game/Board/TileRenderer.h"

namespace tindlewick::board {

COMPONENT(TileRenderer, Component)

using enum ProceduralTileMaterialLayer;
using Layer = ProceduralTileMaterialPropertiesLayer;

template <class F> Promise<> TileRenderer::ShowAll(F lookOf) {
    std::vector<IPromise> shown;
    for (auto& tile : find<Board>()->tiles()) {
        if (!tile) continue;
        auto look = lookOf(tile->coordinates());
        // Only started here, not awaited one by one, so the squares change side by side.
        shown.push_back(look.secondary ? tile->look().Pulsing(look.primary, *look.secondary, _pulsing, _transition)
                                       : tile->look().Static(look.primary, _transition));
    }
    return All(std::move(shown));
}

Promise<> TileRenderer::Draw(TileRendererContext context) {
    // The lambda may borrow context, as ShowAll calls it for the tiles before it returns.
    return ShowAll([&](BoardCoordinates square) { return Compute(square, context); });
}
Promise<> TileRenderer::Clear() {
    // An empty Look has no secondary, so a swinging square is brought to rest and fades to
    // nothing.
    return ShowAll([](BoardCoordinates) { return Look{}; });
}

const Layer* TileRenderer::layer(ProceduralTileMaterialLayer layer, wire::PawnType type) const {
    auto* base = _proceduralTilLayers.find(layer);
    auto* own = _pawnProceduralTilLayers.find(type);
    // The pawn type's layer replaces the base one as a whole, without merging fields, and only
    // where the base has that layer too. The answer may be null, which AddLayer skips.
    auto* replaced = base && own ? own->find(layer) : nullptr;
    return replaced ? replaced : base;
}

TileRenderer::Look TileRenderer::Compute(BoardCoordinates square, const TileRendererContext& context) const {
    if (context.IsExcluded(square)) return {};
    struct Kind {
        ActionType type;
        ProceduralTileMaterialLayer color;
    };
    using enum ActionType;
    // The order is a ranking: the primary look takes the colour of the first match, so a square
    // targeted by both Attack and Skill gets AttackTargetColor.
    constexpr Kind targetKinds[] = {{Move, MovableColor},
                                    {Attack, AttackTargetColor},
                                    {Heal, HealTargetColor},
                                    {Place, SummonTargetColor},
                                    {Skill, SkillTargetColor}};
    // The order has no weight here, as a colour is taken only when the list holds a single entry.
    constexpr Kind actionableKinds[] = {{Place, SummonableColor},
                                        {Attack, AttackTargetColor},
                                        {Heal, HealTargetColor},
                                        {Skill, SkillTargetColor},
                                        {Move, MovableColor}};
    std::vector<ProceduralTileMaterialLayer> targets, actionables;
    for (auto& kind : targetKinds)
        if (context.IsTargetFor(kind.type, square)) targets.push_back(kind.color);
    for (auto& kind : actionableKinds)
        if (context.IsActionableFor(kind.type, square)) actionables.push_back(kind.color);
    if (context.IsExtendedActionableFor(Move, square)) actionables.push_back(ExtendedMovableColor);
    const bool isBesideZone = context.IsBesideZone(square);
    // Must be worked out before the push below, after which actionables is no longer empty.
    // Extended attack and heal count only where nothing else claims the square.
    const bool isNear =
        actionables.empty() && !isBesideZone
        && (context.IsExtendedActionableFor(Attack, square) || context.IsExtendedActionableFor(Heal, square));
    if (isNear)
        actionables.push_back(context.IsExtendedActionableFor(Attack, square) ? ExtendedAttackColor
                                                                              : ExtendedHealColor);
    const bool canPlace = context.IsActionableFor(Place, square), canMove = context.IsActionableFor(Move, square);

    auto get = [&](ProceduralTileMaterialLayer name) { return layer(name, context.pawnType); };
    ProceduralTileMaterialPropertiesBuilder primary;
    auto* tile = find<Board>()->GetTile(square);
    // pawn() passes over ghosts, so a square that holds only a ghost isn't taken.
    const bool isTaken = tile && tile->pawn();
    bool isSomebody = false;    // who could be aimed at
    if (isTaken && !targets.empty()) primary.asAim();
    if (!targets.empty())
        primary.asTarget()
            .AddLayer(get(NoGradient))
            .AddLayer(get(ActionTargetedRectSize))
            .AddLayer(get(targets.front()));
    else if (!actionables.empty()) {
        const bool isPlain = canMove || canPlace;
        // A pawn that only an extended attack or heal reaches is coloured, but gets no ring and
        // doesn't swing.
        isSomebody = !isPlain && !isNear && isTaken;
        if (isSomebody) primary.asAim();
        primary.AddLayer(get(isPlain ? NoGradient : ActionTargetableGradient))
            .AddLayer(get(canMove    ? MovableRectSize
                          : canPlace ? ActionTargetedRectSize
                                     : ActionTargetableRectSize));
        // Where two kinds meet, say attack and heal, neither colour is added, and the square keeps
        // what the gradient and size layers give.
        if (actionables.size() == 1) primary.AddLayer(get(actionables.front()));
        // Added after the movable colour, so its own colour wins.
        if (canMove && context.IsVantage(square)) primary.AddLayer(get(VantageColor));
    } else {
        primary.AddLayer(get(NoGradient));
        if (context.IsSelectable(square)) primary.AddLayer(get(SelectableRectSize)).AddLayer(get(SelectableColor));
        if (isBesideZone)
            primary.AddLayer(
                get(context.IsExtendedActionableFor(Attack, square) ? StrikeBesideZoneColor : BesideZoneColor));
    }
    AddIndicators(primary, square, context);

    Look look{primary.Build(context.desaturation), {}};
    if (isSomebody) {
        look.secondary = look.primary;
        // A ring of size 1 swings between 1 and 1.18. isSomebody is set only when there are no
        // targets, so the secondary look built below doesn't overwrite this one.
        look.secondary->rectSize *= _aimGrowth;
    }
    if (targets.empty()) return look;
    ProceduralTileMaterialPropertiesBuilder secondary;
    if (isTaken) secondary.asAim();
    secondary.asTarget().AddLayer(get(NoGradient)).AddLayer(get(ActionTargetableRectSize));
    // With one kind of target both looks get its colour layer; with more, only the primary gets
    // one.
    if (targets.size() == 1) secondary.AddLayer(get(targets.front()));
    look.secondary = secondary.Build(context.desaturation);
    return look;
}

/// Dots on what an action reaches from here, although nobody stands there to be aimed at. They are greyed while it
/// can't be done.
void TileRenderer::AddIndicators(ProceduralTileMaterialPropertiesBuilder& to, BoardCoordinates square,
                                 const TileRendererContext& context) const {
    using enum ActionType;
    auto isLit = [&](ActionType type) {
        return context.IsTargetFor(type, square) || context.IsActionableFor(type, square);
    };
    // Without an origin the context holds no reached spaces. A square already lit for attack, heal
    // or skill needs no dot to tell of it.
    if (!context.origin || isLit(Attack) || isLit(Heal) || isLit(Skill) || context.IsVantage(square)) return;
    const bool attack = context.IsSpaceCoordinatesFor(Attack, square),
               heal = context.IsSpaceCoordinatesFor(Heal, square), skill = context.IsSpaceCoordinatesFor(Skill, square);
    if (!attack && !heal && !skill) return;

    // Fill and border differ only where attack and heal both reach and skill doesn't: attack
    // fills, heal borders. Skill takes both.
    const auto color = skill ? Skill : attack ? Attack : Heal, border = skill ? Skill : heal ? Heal : Attack;
    float grey = _actionIndicatorTileDesaturation;
    // A context greyed by 0.5 gives the dots 0.65 * 0.5 = 0.325, and Compute then greys the whole
    // stack by 0.5 as well.
    if (context.desaturation > 0) grey *= context.desaturation;
    auto add = [&](ActionType type, ProceduralTileMaterialLayer ofAttack, ProceduralTileMaterialLayer ofHeal,
                   ProceduralTileMaterialLayer ofSkill) {
        auto* found = layer(type == Skill ? ofSkill : type == Attack ? ofAttack : ofHeal, context.pawnType);
        if (!found) return;
        // Fill and border are judged apart, so a heal that can be done keeps its full colour round
        // a greyed attack.
        const auto shown = context.Can(type) ? *found : found->Desaturate(grey);
        to.AddLayer(&shown);
    };
    to.AddLayer(layer(ActionIndicatorDotSize, context.pawnType));
    add(color, AttackIndicatorDotColor, HealIndicatorDotColor, SkillIndicatorDotColor);
    add(border, AttackIndicatorDotBorderColor, HealIndicatorDotBorderColor, SkillIndicatorDotBorderColor);
}

}
