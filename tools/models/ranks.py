"""The signs of the ranks: a shield that grows richer from the wood of a peasant to the wings of a grandmaster, with as many stripes as the rank counts."""
from equipment import FLAMES, add, both
from figures import plate
from things import at, diadem, larger, lit, one, seen

SHIELD = [(-0.6, 0.56), (-0.3, 0.62), (0, 0.72), (0.3, 0.62), (0.6, 0.56), (0.6, 0.04), (0.44, -0.36), (0, -0.76), (-0.44, -0.36), (-0.6, 0.04)]
TARGE = [(-0.52, 0.6), (0.52, 0.6), (0.66, 0.46), (0.66, -0.3), (0.34, -0.66), (-0.34, -0.66), (-0.66, -0.3), (-0.66, 0.46)]
FLAME = [(0, 0.5), (0.09, 0.3), (0.2, 0.12), (0.2, -0.04), (0.1, -0.15), (-0.1, -0.15), (-0.2, -0.04), (-0.2, 0.12), (-0.06, 0.26)]
STRIPE = [(-0.34, 0.07), (0, -0.09), (0.34, 0.07), (0.34, 0.17), (0, 0.01), (-0.34, 0.17)]
FEATHER = [(0, -0.12), (0.34, -0.16), (0.58, 0.05), (0.34, 0.11), (0, 0.1)]

# outline, rim, field, stripes
TIERS = {
    'peasant': (TARGE, '#7A4B28', '#B98550', '#F4E2B8'),
    'squire': (SHIELD, '#8C96A0', '#4E8A4C', '#EEF3F6'),
    'knight': (SHIELD, '#D6DEE6', '#2C6FBE', '#FFE08A'),
    'lord': (SHIELD, '#F0B63E', '#7B45B8', '#FFE08A'),
    'king': (SHIELD, '#F7BC3C', '#C2352B', '#FFE7A6'),
    'grandmaster': (SHIELD, '#FFC94E', '#2B2433', '#FFE7A6'),
}


def flame(size=1.0):
    return one(add(plate(larger(FLAME, size), 0.08, rim=0.8), FLAMES[1], glow=0.55),
               add(plate(larger(FLAME, size * 0.52), 0.1, rim=0.8), FLAMES[2], (0, -0.03, -0.04 * size), edge=0, glow=0.9))


def wings(colour, feathers):
    return both(*[add(plate(larger(FEATHER, 1 - 0.14 * i), 0.07, rim=0.8), lit(colour, -0.07 * i), (0.5, 0.06 + 0.03 * i, 0.34 - 0.19 * i), (0, 15 * i - 52, 0))
                  for i in range(feathers)])


def sign(tier, stripes):
    outline, rim, field, light = TIERS[tier]
    parts = [add(plate(outline, 0.2, rim=0.92), rim, edge=0.03), add(plate(larger(outline, 0.8), 0.12, rim=0.94), field, (0, -0.09, 0), edge=0.01)]
    if tier == 'peasant':
        parts += [add(plate([(x, -0.5), (x + 0.03, -0.5), (x + 0.03, 0.46), (x, 0.46)], 0.14), '#8A5C34', (0, -0.09, 0), edge=0) for x in (-0.24, 0.21)]
    parts += [at(0, -0.19, (-0.06, 0.17, 0.22, 0.27)[stripes], flame((1.35, 0.94, 0.84, 0.7)[stripes]))]
    parts += [add(plate(STRIPE, 0.08), light, (0, -0.18, -0.23 - 0.15 * i + 0.085 * (stripes - 1)), edge=0.008) for i in range(stripes)]
    if tier in ('lord', 'king', 'grandmaster'):
        parts.append(wings(rim, {'lord': 2, 'king': 3, 'grandmaster': 4}[tier]))
    if tier in ('king', 'grandmaster'):
        parts.append(at(0, 0.02, 0.62, diadem('#E4483A' if tier == 'king' else '#58C4F0', 5), size=0.66))
    return [seen(0, 4), one(*parts)]


RANKS = {**{'rank-%s-%d' % (tier, i): sign(tier, i) for tier in list(TIERS)[:-1] for i in (1, 2, 3)}, 'rank-grandmaster': sign('grandmaster', 0)}
