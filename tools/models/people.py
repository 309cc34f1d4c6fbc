"""The people of the four classes: what each has on the head and in the face, and the colours that are his own.

On a card a head is forty pixels wide, so people of a class differ in their outline first, then in large patches of
colour, and only last in a scar. The colours of the side stay the largest of all.
"""
import math
from solids import around, emblem, loft, plate, tube

# Swatches that a person chooses one by one; each list fills one row of the palette after the other.
SKINS = {'tan': ('#E2A87F', '#F2BE98'), 'brown': ('#A2623C', '#C07E55'), 'fair': ('#F0C6A0', '#FAD8B8'), 'deep': ('#6E4029', '#8C5639'),
         'rosy': ('#F2BFA6', '#F7A48C'), 'olive': ('#C88F5C', '#DDA876'), 'umber': ('#84502F', '#A2683F'), 'pale': ('#F4DCC4', '#F3C4AE')}
HAIRS = {'chestnut': '#7B4423', 'silver': '#E6E2D8', 'ginger': '#D9722A', 'black': '#2A2430', 'blond': '#EFC655', 'auburn': '#8C2F22', 'grey': '#9A9C9F', 'violet': '#8A5BB0'}
CLOTHS = {'olive_cloth': ('#5E6B33', '#444F26'), 'indigo': ('#4A4673', '#343152'), 'plum': ('#5A4A7E', '#41355E'), 'saffron': ('#F0B433', '#C98A1E'),
          'fern': ('#4E9A48', '#35702F'), 'coal': ('#3A3B45', '#282932'), 'ivory': ('#F2E9D3', '#D6C9AC'), 'teal': ('#2FA39A', '#1F746E')}


# ---------------------------------------------------------------- faces

def head(b, eyes='dots', height=1.0, apart=0.074, nose='small', front=-0.166):
    """The face itself. Eyes are what one looks at first, so they come in kinds."""
    b.add(loft([(0.125, 0.115, 0.83), (0.172, 0.158, 0.88), (0.184, 0.168, 0.96), (0.184, 0.168, 1.10), (0.150, 0.140, 1.20), (0.09, 0.08, 1.24)]), 'skin', 'head')
    at = (apart, front - 0.008, height)
    mouth(b)
    b.brow = height + 0.062 if eyes in ('dots', 'narrow', 'smiling', 'wide') else 0
    if eyes == 'dots':
        b.add(loft([(0.020, 0.038, -0.003), (0.026, 0.045, 0.012)], cut=0.62, axis='y'), 'ink', 'eyes', at=at, both=True)
    elif eyes == 'wide':
        b.add(loft([(0.040, 0.046, -0.004), (0.046, 0.052, 0.012)], cut=0.62, axis='y'), 'beard', 'eyes', at=at, both=True)
        b.add(loft([(0.028, 0.036, -0.012), (0.028, 0.036, 0.0)], cut=0.62, axis='y'), 'ink', 'eyes', at=(apart - 0.004, at[1], height - 0.002), both=True)
    elif eyes == 'narrow':
        b.add(loft([(0.034, 0.015, -0.003), (0.040, 0.020, 0.012)], cut=0.5, axis='y'), 'ink', 'head', at=at, turn=(0, -8, 0), both=True)
    elif eyes == 'smiling':
        for x, turn in ((-0.017, -38), (0.017, 38)):
            b.add(loft([(0.028, 0.011, -0.005), (0.028, 0.011, 0.012)], sides=4, axis='y'), 'ink', 'eyes', at=(apart + x, at[1], height), turn=(0, turn, 0), both=True)
    elif eyes == 'patch':
        b.add(loft([(0.020, 0.038, -0.003), (0.026, 0.045, 0.012)], cut=0.62, axis='y'), 'ink', 'eyes', at=(-apart, at[1], height))
        b.add(loft([(0.050, 0.050, -0.014), (0.060, 0.060, 0.012)], cut=0.5, axis='y'), 'ink', 'head', at=at)
        b.add(around(0.186, 0.170, [height + 0.10, height + 0.078, height + 0.010, height - 0.03], [height + 0.128, height + 0.106, height + 0.038, height - 0.002], 0.010), 'ink', 'head')
    elif eyes == 'glasses':
        for r, deep, colour in ((0.066, 0.0, 'gold'), (0.050, -0.008, 'wax')):
            b.add(loft([(r, r, deep - 0.008), (r, r, 0.012)], cut=0.62, axis='y'), colour, 'head', at=(apart + 0.004, at[1], height), both=True)
        b.add(loft([(0.018, 0.026, -0.022), (0.018, 0.026, 0.0)], cut=0.62, axis='y'), 'ink', 'eyes', at=(apart, at[1], height), both=True)
        b.add(loft([(0.022, 0.010, -0.006), (0.022, 0.010, 0.012)], sides=4, axis='y'), 'gold', 'head', at=(0, at[1], height + 0.012))
    if nose == 'small':
        b.add(plate([(-0.012, 0.026), (-0.024, -0.006), (-0.016, -0.024), (0.016, -0.024), (0.024, -0.006), (0.012, 0.026)], 0.056, rim=0.62), 'skin_light', 'head', at=(0, front, height - 0.058))
    elif nose == 'round':
        b.add(loft([(0.022, 0.022, -0.062), (0.040, 0.036, -0.040), (0.040, 0.036, 0.0)], cut=0.6, axis='y'), 'skin_light', 'head', at=(0, front, height - 0.058))
    elif nose == 'long':
        b.add(plate([(-0.012, 0.050), (-0.030, -0.030), (-0.014, -0.050), (0.014, -0.050), (0.030, -0.030), (0.012, 0.050)], 0.100, rim=0.50), 'skin_light', 'head', at=(0, front, height - 0.050))


MOUTHS = {'archer': 0.904, 'cleric': 0.888, 'knight': 0.888, 'mage': 0.898, 'rorevo': 0.882, 'ruvor': 0.884, 'viraz': 0.890, 'zevid': 0.9}    # one joint opens those of a whole class


def mouth(b, wide=0.046, front=-0.160):
    """A line that smiles."""
    b.add(plate([(-wide, 0.007), (-wide * 0.45, 0.0), (wide * 0.45, 0.0), (wide, 0.007), (wide * 0.55, -0.0085), (-wide * 0.55, -0.0085)], 0.022), 'ink', 'mouth', at=(0, front, MOUTHS[b.who]))


def brows(b, colour, height=1.065, turn=10, thick=0.018, front=-0.166):
    """Turned inwards they scowl, outwards they worry."""
    b.brow = 0
    b.add(loft([(0.046, thick * 0.8, -0.018), (0.050, thick, 0.010)], sides=4, axis='y'), colour, 'brow.L', at=(0.076, front, height), turn=(0, -turn, 0), both=True)


def moustache(b, colour, wide=0.13, droop=0.02, height=0.905):
    b.add(plate([(0.0, 0.022), (wide * 0.55, 0.020), (wide, -droop + 0.020), (wide * 0.92, -droop - 0.030), (wide * 0.45, -0.034), (0.0, -0.016)], 0.050, rim=0.86), colour, 'head', at=(0, -0.188, height), both=True)


def beard(b, colour, long=0.74, wide=0.15, top=0.905):
    b.add(loft([(wide * 0.36, 0.028, long, 0, -0.212), (wide * 0.70, 0.052, long + (0.82 - long) * 0.5, 0, -0.195), (wide * 0.95, 0.068, 0.83, 0, -0.155), (wide + 0.004, 0.072, top - 0.020, 0, -0.130), (wide * 0.7, 0.05, top, 0, -0.132)]), colour, 'head')


def jaw(b, colour, top=0.93):
    """A short beard round the whole jaw, up to the ears."""
    b.add(loft([(0.105, 0.10, 0.800, 0, -0.035), (0.178, 0.145, 0.850, 0, -0.030), (0.193, 0.150, top, 0, -0.030)]), colour, 'head')
    b.add(loft([(0.030, 0.05, top - 0.02), (0.030, 0.05, top + 0.13)], cut=0.5), colour, 'head', at=(0.168, -0.060, 0), both=True)


def goatee(b, colour, long=0.77):
    b.add(loft([(0, 0, long, 0, -0.205), (0.040, 0.034, 0.845, 0, -0.178), (0.046, 0.034, 0.885, 0, -0.160)], cut=0.5), colour, 'head')


def scar(b, x=0.074, height=1.0, colour='blush'):
    b.add(plate([(-0.012, 0.085), (0.010, 0.085), (0.012, -0.085), (-0.008, -0.085)], 0.020), colour, 'head', at=(x, -0.176, height), turn=(0, 16, 0))


# ---------------------------------------------------------------- hair

def nape(b, colour, low=0.80):
    """Hair behind the face, down to the neck."""
    b.add(loft([(0.13, 0.09, low, 0, 0.085), (0.196, 0.120, low + 0.07, 0, 0.080), (0.202, 0.138, 1.10, 0, 0.058)]), colour, 'head')


def crop(b, colour, brow=1.095, full=1.0):
    """What covers the top of the head."""
    b.add(loft([(0.186, 0.174, brow), (0.198 * full, 0.188, brow + 0.02), (0.190 * full, 0.182, 1.18), (0.130 * full, 0.125, 1.255), (0.05, 0.05, 1.275)]), colour, 'head')


def braids(b, colour, low=0.58, tie='gold', x=0.178, y=-0.085):
    b.add(loft([(0.018, low - 0.07), (0.046, low - 0.01), (0.036, low + 0.08), (0.052, low + 0.16), (0.042, low + 0.25), (0.056, 0.97)], cut=0.55), colour, 'head', at=(x, y, 0), both=True)
    b.add(loft([(0.044, low), (0.044, low + 0.026)], cut=0.55), tie, 'head', at=(x, y, 0), both=True)


def locks(b, colour, low=0.66):
    """Long hair beside the face, loose."""
    b.add(loft([(0.030, 0.050, low), (0.056, 0.085, low + 0.06), (0.050, 0.090, 1.00), (0.030, 0.070, 1.12)], cut=0.5), colour, 'head', at=(0.184, -0.020, 0), both=True)


def feather(b, at, turn, colour, size=1.0, bone='head'):
    b.add(plate([(0, 0), (0.030, 0.07), (0.040, 0.17), (0.012, 0.27), (-0.022, 0.18), (-0.026, 0.06)], 0.016, rim=0.9), colour, bone, at=at, turn=turn, scale=size)


# ---------------------------------------------------------------- archers

def hood(b, lining='main_dark', edge='main_light', tip=True):
    b.add(loft([(0.192, 0.212, -0.06), (0.200, 0.220, -0.172), (0.234, 0.254, -0.180), (0.250, 0.268, -0.06), (0.238, 0.250, 0.09, 0, 0.004), (0.176, 0.184, 0.205, 0, 0.028)], axis='y'),
          lambda c: lining if c.y < -0.05 and abs(c.x) < 0.199 and abs(c.z) < 0.219 else edge if c.y < -0.165 else 'main', 'head', at=(0, 0, 1.088))
    if tip:
        b.add(loft([(0.150, 0.158, 0.10, 0, 0.01), (0.170, 0.178, 0.203, 0, 0.028), (0.110, 0.115, 0.31, 0, 0.075), (0.048, 0.05, 0.43, 0, 0.125), (0, 0, 0.54, 0, 0.150)], axis='y'), 'main', 'tail', at=(0, 0, 1.088))


def scarf(b, colour, high=0.95):
    b.add(loft([(0.135, 0.125, 0.80), (0.204, 0.186, 0.855), (0.208, 0.190, high - 0.025), (0.186, 0.170, high)]), colour, 'head')


def hooded(b):
    head(b, height=1.015)
    scarf(b, 'main')
    crop(b, 'hair', 1.085)
    hood(b)


def merry(b):
    """A cap with a beak before and a long feather behind."""
    head(b, eyes='smiling', nose='long')
    nape(b, 'hair', 0.84)
    goatee(b, 'hair')
    moustache(b, 'hair', 0.10, -0.02, 0.900)
    b.add(loft([(0.190, 0.180, 1.085), (0.232, 0.220, 1.100, 0, 0.0), (0.240, 0.226, 1.150, 0, 0.01), (0.200, 0.185, 1.155, 0, 0.01)]), 'second', 'head')
    b.add(loft([(0.200, 0.190, 1.13), (0.176, 0.180, 1.21, 0, 0.01), (0.095, 0.130, 1.30, 0, 0.035), (0.0, 0.0, 1.33, 0, 0.08)]), 'main_light', 'head')
    b.add(plate([(-0.13, 0.0), (0.13, 0.0), (0.05, -0.13), (-0.05, -0.13)], 0.030), 'second', 'head', at=(0, -0.215, 1.125), turn=(80, 0, 0))
    feather(b, (0.195, -0.01, 1.14), (-12, 26, -20), 'beard', 1.55)


def braided(b):
    """Bareheaded, with a band over the brow."""
    head(b, eyes='wide')
    brows(b, 'hair', 1.068, -6, 0.012)
    nape(b, 'hair', 0.80)
    crop(b, 'hair', 1.105, 1.06)
    b.add(loft([(0.200, 0.188, 1.090), (0.206, 0.194, 1.096), (0.206, 0.194, 1.134), (0.200, 0.188, 1.140)]), 'main_light', 'head')
    b.add(loft([(0.024, 0.030, -0.010), (0.030, 0.036, 0.010)], cut=0.6, axis='y'), 'gold', 'head', at=(0, -0.196, 1.115))
    braids(b, 'hair', 0.62, 'main_light', 0.205, -0.06)
    b.add(loft([(0.05, -0.06), (0.105, -0.03), (0.115, 0.03), (0.08, 0.09), (0.03, 0.11)], cut=0.55), 'hair', 'head', at=(0, 0.05, 1.30))
    b.add(loft([(0.068, 1.232), (0.068, 1.262)], cut=0.55), 'main_light', 'head', at=(0, 0.05, 0))


def fox(b):
    """Under the fur of a fox, ears and all."""
    head(b, eyes='narrow', height=1.01)
    scarf(b, 'main_light')
    crop(b, 'fur', 1.075, 1.0)
    b.add(loft([(0.186, 0.196, -0.06), (0.194, 0.204, -0.160), (0.236, 0.246, -0.168), (0.252, 0.262, -0.05), (0.236, 0.246, 0.10, 0, 0.004), (0.12, 0.13, 0.215, 0, 0.02)], axis='y'),
          lambda c: 'fur_dark' if c.y < -0.05 and abs(c.x) < 0.194 and abs(c.z) < 0.203 else 'fur' if c.y < -0.03 else 'main', 'head', at=(0, 0, 1.080))
    b.add(plate([(-0.095, -0.02), (0.085, -0.02), (0.030, 0.225)], 0.075, rim=0.9), 'fur', 'head', at=(0.158, -0.02, 1.285), turn=(-6, 14, 0), both=True)
    b.add(plate([(-0.052, 0.0), (0.046, 0.0), (0.022, 0.140)], 0.020), 'beard', 'head', at=(0.161, -0.062, 1.290), turn=(-6, 14, 0), both=True)
    b.add(plate([(-0.07, 0.0), (0.07, 0.0), (0.0, -0.115)], 0.04), 'beard', 'head', at=(0, -0.190, 1.300), turn=(-12, 0, 0))
    b.add(loft([(0.022, 0.020, -0.018), (0.034, 0.028, 0.015)], cut=0.6, axis='y'), 'ink', 'head', at=(0, -0.222, 1.205))


def ranger(b):
    """A broad leather hat; one eye is enough to aim."""
    head(b, eyes='patch')
    nape(b, 'hair', 0.82)
    jaw(b, 'hair', 0.905)
    b.add(loft([(0.19, 0.18, 1.110), (0.360, 0.300, 1.105, 0, 0.0), (0.372, 0.310, 1.125), (0.19, 0.18, 1.145)], cut=0.6), 'leather', 'head')
    b.add(loft([(0.200, 0.192, 1.125), (0.196, 0.188, 1.180), (0.186, 0.178, 1.185)]), 'second', 'head')
    b.add(loft([(0.190, 0.182, 1.16), (0.170, 0.165, 1.27), (0.130, 0.130, 1.315), (0.06, 0.11, 1.285)]), 'main', 'head')
    feather(b, (-0.185, 0.0, 1.15), (-8, -34, 10), 'second', 1.15)


def mohawk(b):
    """Shaven at the sides; the crest can be seen over any hedge."""
    head(b, eyes='dots', nose='round')
    brows(b, 'hair', 1.068, 14, 0.018)
    b.add(loft([(0.186, 0.172, 1.08), (0.180, 0.170, 1.17), (0.125, 0.120, 1.245), (0.04, 0.04, 1.262)]), 'skin', 'head')
    b.add(plate([(0.185, 0.0), (0.215, 0.10), (0.130, 0.19), (0.06, 0.28), (-0.04, 0.30), (-0.15, 0.26), (-0.23, 0.14), (-0.25, -0.02), (-0.20, -0.16), (-0.13, -0.02), (0.0, 0.05), (0.12, 0.05)], 0.105, rim=0.7), 'hair', 'head', at=(0, 0, 1.185), turn=(0, 0, -90))
    b.add(loft([(0.040, 0.014, -0.006), (0.040, 0.014, 0.012)], sides=4, axis='y'), 'main_light', 'head', at=(0.105, -0.168, 0.930), turn=(0, -14, 0), both=True)
    b.add(loft([(0.026, -0.026), (0.032, 0.0), (0.026, 0.026)], sides=6), 'gold', 'head', at=(0.194, -0.02, 0.935), both=True)
    scarf(b, 'second', 0.88)


def antlers(b):
    """A hood of moss with the antlers of a young stag."""
    head(b, eyes='dots', height=1.015)
    b.add(loft([(0.014, 0.030, -0.006), (0.014, 0.030, 0.012)], sides=4, axis='y'), 'beard', 'head', at=(0.130, -0.160, 0.940), turn=(0, -30, 30), both=True)
    crop(b, 'hair', 1.075)
    locks(b, 'hair', 0.74)
    hood(b, 'second_dark', 'second', False)
    for path, radii in (([(0.12, 0.0, 1.30), (0.20, 0.01, 1.42), (0.31, 0.01, 1.48), (0.33, 0.0, 1.59)], [0.032, 0.030, 0.026, 0.0]), ([(0.20, 0.01, 1.42), (0.19, -0.01, 1.54)], [0.026, 0.0]), ([(0.27, 0.01, 1.47), (0.40, -0.01, 1.52)], [0.024, 0.0])):
        b.add(tube(path, radii, sides=5), 'cloth', 'head', both=True)


def masked(b):
    """A cloth wound round head and mouth, its ends in the wind."""
    head(b, eyes='narrow', height=1.01)
    brows(b, 'hair', 1.058, 12, 0.016)
    scarf(b, 'second', 0.945)
    b.add(loft([(0.190, 0.178, 1.080), (0.212, 0.200, 1.092), (0.216, 0.204, 1.160), (0.190, 0.180, 1.215), (0.11, 0.11, 1.262)]), 'second', 'head')
    b.add(loft([(0.206, 0.194, 1.085), (0.222, 0.210, 1.095), (0.222, 0.210, 1.135), (0.208, 0.196, 1.142)]), 'main_light', 'head')
    nape(b, 'second', 0.82)
    for turn, long in ((-52, 1.0), (-78, 0.8)):
        b.add(plate([(-0.02, 0), (0.03, 0), (0.055, 0.20), (0.065, 0.34), (0.0, 0.30), (-0.035, 0.16)], 0.018), 'main_light', 'head', at=(-0.19, 0.08, 1.12), turn=(0, turn, 12), scale=long)


# ---------------------------------------------------------------- knights; a small flame stands on every helmet

def crowned_by_flame(b, high=1.265, colour='gold'):
    b.add(loft([(0.022, high - 0.02), (0.050, high + 0.020), (0.052, high + 0.035), (0.034, high + 0.045)], sides=6), colour, 'flame', at=(0, -0.03, 0))
    b.burn(0.125, 'flame', at=(0, -0.03, high + 0.040))


def cap_of_steel(b, metal='steel', trim='gold', cheeks=True):
    """A helmet that leaves the face open."""
    b.add(loft([(0.194, 0.186, 1.085), (0.206, 0.198, 1.10), (0.192, 0.186, 1.18), (0.128, 0.124, 1.25), (0.05, 0.05, 1.275)]), metal, 'head')
    b.add(loft([(0.200, 0.192, 1.070), (0.216, 0.208, 1.080), (0.216, 0.208, 1.112), (0.202, 0.194, 1.122)]), trim, 'head')
    b.add(loft([(0.150, 0.10, 0.835, 0, 0.075), (0.206, 0.128, 0.870, 0, 0.07), (0.208, 0.142, 1.10, 0, 0.055)]), metal, 'head')
    if cheeks:
        b.add(loft([(0.022, 0.036, 0.850), (0.032, 0.052, 0.890), (0.032, 0.064, 1.09)], cut=0.5), metal, 'head', at=(0.180, -0.092, 0), both=True)


def visored(b):
    b.add(loft([(0.172, 0.168, 0.835), (0.184, 0.180, 0.845), (0.184, 0.180, 0.872), (0.172, 0.168, 0.882)]), 'gold', 'head')
    b.add(loft([(0.160, 0.156, 0.85), (0.188, 0.184, 0.93), (0.196, 0.190, 1.06), (0.176, 0.172, 1.155), (0.122, 0.118, 1.235), (0.05, 0.05, 1.268)]), 'steel', 'head')
    b.add(around(0.186, 0.180, [0.985, 0.955, 0.955, 0.985], [1.07, 1.07, 1.07, 1.07], 0.022), 'ink', 'head')
    b.add(plate([(-0.050, 0.0), (0.050, 0.0), (0.028, -0.085), (-0.028, -0.085)], 0.03), 'ink', 'head', at=(0, -0.186, 0.965), turn=(4, 0, 0))
    b.add(around(0.184, 0.178, [1.035, 1.065, 1.065, 1.035], [1.075, 1.11, 1.11, 1.075], 0.046), 'gold', 'head')
    crowned_by_flame(b)
    for turn, size in ((-62, 1.25), (-36, 1.45)):
        feather(b, (-0.06, 0.07, 1.235), (-8, turn, 0), 'main_light', size, 'tail')
    for turn, size in ((62, 1.25), (36, 1.45)):
        feather(b, (0.06, 0.07, 1.235), (-8, turn, 0), 'main_light', size, 'tail')


def horned(b):
    """Horns of an ox, a beard in two braids."""
    head(b, eyes='dots', height=0.995, nose='round')
    cap_of_steel(b, 'iron', 'leather', False)
    b.add(plate([(-0.020, 0.05), (0.020, 0.05), (0.016, -0.10), (-0.016, -0.10)], 0.030), 'iron', 'head', at=(0, -0.205, 1.055))
    brows(b, 'hair', 1.055, 12, 0.018)
    jaw(b, 'hair', 0.925)
    beard(b, 'hair', 0.78, 0.135, 0.90)
    moustache(b, 'hair', 0.12, 0.03, 0.905)
    b.add(loft([(0.0, 0.62), (0.038, 0.68), (0.046, 0.82)], cut=0.5), 'hair', 'head', at=(0.058, -0.205, 0), both=True)
    b.add(loft([(0.042, 0.69), (0.042, 0.715)], cut=0.5), 'gold', 'head', at=(0.058, -0.205, 0), both=True)
    b.add(tube([(0.17, 0.0, 1.15), (0.30, 0.0, 1.17), (0.385, -0.01, 1.27), (0.375, -0.02, 1.43)], [0.058, 0.054, 0.040, 0.0], sides=6), 'cloth', 'head', both=True)
    b.add(tube([(0.175, 0.0, 1.15), (0.215, 0.0, 1.155)], [0.066, 0.064], sides=6), 'gold', 'head', both=True)
    crowned_by_flame(b)


def bucket(b):
    """A great helm, flat on top, with points of brass like a tower."""
    b.add(loft([(0.185, 0.180, 0.820), (0.222, 0.214, 0.850), (0.226, 0.218, 1.10), (0.214, 0.206, 1.215), (0.186, 0.180, 1.235)]), 'steel', 'head')
    b.add(loft([(0.222, 0.214, 1.135), (0.234, 0.226, 1.142), (0.230, 0.222, 1.200), (0.216, 0.208, 1.206)]), 'main_light', 'head')
    b.add(around(0.226, 0.218, [0.996] * 4, [1.062] * 4, 0.012), 'ink', 'head')
    b.add(loft([(0.017, 0.022, -0.012), (0.017, 0.022, 0.0)], cut=0.62, axis='y'), 'beard', 'eyes', at=(0.078, -0.232, 1.029), both=True)
    b.add(plate([(-0.024, 0.07), (0.024, 0.07), (0.024, -0.18), (-0.024, -0.18)], 0.030), 'gold', 'head', at=(0, -0.226, 1.010))
    b.add(plate([(-0.165, 0.022), (0.165, 0.022), (0.165, -0.016), (-0.165, -0.016)], 0.028), 'gold', 'head', at=(0, -0.226, 1.082))
    for i in range(8):
        a = math.radians(45 * i + 22.5)
        b.add(loft([(0.030, 0.0), (0.0, 0.085)], sides=4), 'gold', 'head', at=(0.200 * math.cos(a), 0.192 * math.sin(a), 1.215))
    crowned_by_flame(b, 1.235)


def kettle(b):
    """An old sergeant under an iron hat."""
    head(b, eyes='dots', height=0.985, nose='round')
    nape(b, 'hair', 0.84)
    brows(b, 'hair', 1.045, 7, 0.022)
    moustache(b, 'hair', 0.185, 0.055, 0.900)
    b.add(loft([(0.19, 0.18, 1.090), (0.345, 0.315, 1.040), (0.352, 0.322, 1.060), (0.200, 0.192, 1.145)], cut=0.58), 'steel_dark', 'head')
    b.add(loft([(0.202, 0.194, 1.125), (0.204, 0.196, 1.160), (0.192, 0.186, 1.166)], cut=0.55), 'leather_dark', 'head')
    b.add(loft([(0.194, 0.188, 1.15), (0.172, 0.168, 1.225), (0.105, 0.102, 1.285), (0.04, 0.04, 1.30)], cut=0.55), 'steel_dark', 'head')
    crowned_by_flame(b, 1.285)


def crested(b):
    """A brush from ear to ear, cheeks of brass."""
    head(b, eyes='dots', height=0.99)
    brows(b, 'hair', 1.045, 14, 0.016)
    scar(b, -0.074, 0.985)
    cap_of_steel(b, 'gold', 'brass')
    arc = [(0.345 * math.cos(math.radians(a)), 0.315 * math.sin(math.radians(a))) for a in range(-8, 189, 28)]
    inner = [(0.19 * math.cos(math.radians(a)), 0.17 * math.sin(math.radians(a))) for a in range(188, -9, -28)]
    b.add(plate([(x, z) for x, z in arc + inner], 0.085, rim=0.94), 'second', 'head', at=(0, 0.055, 1.135))
    crowned_by_flame(b, 1.275)


def maiden(b):
    """A hood of mail, a circlet, and two long braids."""
    head(b, eyes='wide', height=0.995)
    brows(b, 'hair', 1.062, 6, 0.012)
    b.add(loft([(0.186, 0.172, 1.070), (0.192, 0.180, 1.085), (0.190, 0.178, 1.110)]), 'hair', 'head')
    b.add(loft([(0.196, 0.186, 1.095), (0.206, 0.196, 1.110), (0.196, 0.190, 1.19), (0.130, 0.125, 1.260), (0.05, 0.05, 1.28)]), 'steel_dark', 'head')
    b.add(loft([(0.200, 0.130, 0.790, 0, 0.050), (0.208, 0.130, 0.870, 0, 0.070), (0.210, 0.142, 1.11, 0, 0.055)]), 'steel_dark', 'head')
    b.add(loft([(0.150, 0.140, 0.790), (0.200, 0.180, 0.815), (0.190, 0.172, 0.870)]), 'steel_dark', 'head')
    braids(b, 'hair', 0.54, 'main_light', 0.190, -0.125)
    b.add(loft([(0.204, 0.194, 1.105), (0.218, 0.208, 1.112), (0.220, 0.210, 1.148), (0.206, 0.196, 1.154)]), 'gold', 'head')
    for x, tall, turn in ((0.0, 0.120, 0), (0.105, 0.085, 0), (0.190, 0.070, 45)):
        b.add(plate([(-0.036, 0.0), (0.036, 0.0), (0.0, tall)], 0.024), 'gold', 'head', at=(x, -0.206 if turn == 0 else -0.155, 1.145), turn=(0, 0, turn), both=x > 0)
    crowned_by_flame(b, 1.270)


def winged(b):
    """Wings of a swan on a painted helmet."""
    head(b, eyes='smiling', height=0.995)
    cap_of_steel(b, 'main', 'gold', False)
    locks(b, 'hair', 0.62)
    wing = [(-0.01, -0.05), (0.07, -0.03), (0.12, 0.05), (0.175, 0.17), (0.20, 0.34), (0.135, 0.285), (0.125, 0.225), (0.075, 0.225), (0.070, 0.160), (0.020, 0.150), (-0.02, 0.06)]
    b.add(plate(wing, 0.035, rim=0.9), 'beard', 'head', at=(0.195, 0.02, 1.12), turn=(0, 6, 14), scale=1.12, both=True)
    b.add(loft([(0.045, 0.045, -0.02), (0.045, 0.045, 0.02)], sides=6, axis='x'), 'gold', 'head', at=(0.212, 0.01, 1.115), both=True)
    crowned_by_flame(b)


def beaked(b):
    """A snout of black iron, and one proud plume."""
    b.add(loft([(0.165, 0.160, 0.825), (0.196, 0.188, 0.90), (0.204, 0.196, 1.06), (0.172, 0.168, 1.17), (0.100, 0.098, 1.255), (0.045, 0.045, 1.275)]), 'iron', 'head')
    b.add(loft([(0.012, 0.012, -0.400, 0, -0.050), (0.070, 0.066, -0.290, 0, -0.030), (0.135, 0.100, -0.185), (0.150, 0.105, -0.120)], axis='y'), 'steel', 'head', at=(0, 0, 0.935))
    b.add(loft([(0.062, 0.024, -0.012), (0.062, 0.024, 0.012)], sides=4, axis='y'), 'ink', 'head', at=(0.090, -0.192, 1.075), turn=(0, -14, 0), both=True)
    for z in (0.915, 0.955):
        b.add(loft([(0.012, 0.012, -0.010), (0.012, 0.012, 0.010)], sides=4, axis='x'), 'ink', 'head', at=(0.086, -0.250, z), turn=(0, 0, -35), both=True)
    b.add(plate([(-0.012, 0.11), (0.012, 0.11), (0.020, -0.10), (-0.020, -0.10)], 0.030), 'gold', 'head', at=(0, -0.180, 1.160), turn=(-18, 0, 0))
    b.add(loft([(0.168, 0.160, 0.815), (0.188, 0.178, 0.825), (0.188, 0.178, 0.860), (0.172, 0.164, 0.868)]), 'gold', 'head')
    b.add(loft([(0.042, 0.042, -0.02), (0.042, 0.042, 0.02)], sides=6, axis='x'), 'gold', 'head', at=(0.206, -0.02, 1.06), both=True)
    for turn, size in ((20, 1.75), (46, 1.6), (74, 1.25)):
        feather(b, (0.10, 0.05, 1.185), (-10, turn, 0), 'second', size, 'tail')
    crowned_by_flame(b)


# ---------------------------------------------------------------- mages

BACK = {'at': (0, -0.1316, 0.008), 'turn': (-7, 0, 0)}    # hats sit back on the head, or their brims would hide the eyes from above


def pointed(b):
    head(b)
    nape(b, 'beard_dark')
    beard(b, 'beard', 0.60, 0.148)
    brows(b, 'beard', 1.062, -8, 0.016)
    b.add(loft([(0.19, 0.19, 1.085, 0, 0.01), (0.338, 0.338, 1.072, 0, 0.01), (0.338, 0.338, 1.090, 0, 0.01), (0.19, 0.19, 1.135, 0, 0.01)], cut=0.58), 'main_light', 'head', **BACK)
    b.add(loft([(0.204, 0.204, 1.115), (0.196, 0.196, 1.17), (0.18, 0.18, 1.175)], cut=0.58), 'leather_dark', 'head', **BACK)
    b.add(loft([(0.030, 0.030, -0.016), (0.034, 0.034, 0.0)], axis='y'), 'gold', 'head', at=(0.05, -0.188, 1.168), turn=(-7, 0, 0))
    b.add(loft([(0.190, 0.190, 1.14), (0.150, 0.150, 1.26, 0.0, 0.012), (0.112, 0.112, 1.36, 0.008, 0.03)], cut=0.58), 'main', 'head', **BACK)
    # its foot is round about the joint, so that the tip may nod without parting from the hat
    b.add(loft([(0.060, 0.060, 1.248, 0.006, 0.024), (0.102, 0.102, 1.290, 0.006, 0.025), (0.119, 0.119, 1.345, 0.007, 0.027), (0.112, 0.112, 1.385, 0.012, 0.036), (0.086, 0.088, 1.435, 0.032, 0.062), (0.054, 0.052, 1.500, 0.080, 0.105), (0.030, 0.026, 1.535, 0.145, 0.150), (0, 0, 1.520, 0.215, 0.185)], cut=0.58), 'main', 'tail', **BACK)


def turbaned(b):
    """Wound cloth with a stone and a feather."""
    head(b, eyes='narrow')
    brows(b, 'hair', 1.060, 12, 0.018)
    nape(b, 'hair', 0.86)
    jaw(b, 'hair', 0.90)
    goatee(b, 'hair', 0.70)
    b.add(loft([(0.190, 0.178, 1.080), (0.262, 0.240, 1.130), (0.272, 0.250, 1.180), (0.215, 0.200, 1.225)], cut=0.55), 'main_light', 'head')
    b.add(loft([(0.225, 0.210, 1.185), (0.262, 0.244, 1.235), (0.235, 0.220, 1.295), (0.12, 0.11, 1.325)], cut=0.55), 'main', 'head')
    b.add(loft([(0.08, 0.08, 1.30), (0.085, 0.085, 1.345), (0.03, 0.03, 1.375)], cut=0.55), 'second', 'head')
    b.add(loft([(0.040, 0.050, -0.020), (0.054, 0.064, 0.012)], cut=0.62, axis='y'), 'second', 'head', at=(0, -0.248, 1.185), turn=(4, 0, 0))
    feather(b, (0.0, -0.235, 1.22), (-10, 0, 0), 'beard', 1.1)


def scholar(b):
    """Bald, but for two tufts and much moustache."""
    head(b, eyes='glasses', height=1.015, nose='round')
    b.add(loft([(0.180, 0.165, 1.10), (0.178, 0.168, 1.18), (0.130, 0.125, 1.265), (0.05, 0.05, 1.290)]), 'skin', 'head')
    b.add(loft([(0.03, -0.09), (0.085, -0.04), (0.095, 0.04), (0.05, 0.11)], cut=0.5), 'hair', 'head', at=(0.222, 0.02, 1.06), turn=(0, 22, 0), both=True)
    b.add(loft([(0.13, 0.06, 0.87, 0, 0.12), (0.19, 0.07, 0.93, 0, 0.12), (0.19, 0.07, 1.08, 0, 0.12)]), 'hair', 'head')
    moustache(b, 'hair', 0.150, 0.030, 0.905)
    brows(b, 'hair', 1.105, -14, 0.020)
    b.add(loft([(0.175, 0.160, 0.775), (0.235, 0.200, 0.800), (0.250, 0.215, 0.860), (0.205, 0.180, 0.862)]), 'second', 'head')


def witch(b):
    """The widest brim of all, its tip fallen to one side."""
    head(b, eyes='dots', nose='long')
    nape(b, 'hair', 0.74)
    locks(b, 'hair', 0.60)
    b.add(loft([(0.19, 0.19, 1.110, 0, 0.01), (0.375, 0.340, 1.040, 0.025, 0.01), (0.380, 0.346, 1.060, 0.025, 0.01), (0.20, 0.20, 1.150, 0, 0.01)], cut=0.6), 'main', 'head', at=(0, -0.205, 0.022), turn=(-12, 0, 0))
    b.add(loft([(0.208, 0.204, 1.125), (0.200, 0.196, 1.190), (0.18, 0.18, 1.195)], cut=0.58), 'second', 'head', **BACK)
    b.add(loft([(0.192, 0.190, 1.16), (0.165, 0.160, 1.25, 0.010, 0.01), (0.125, 0.120, 1.335, 0.045, 0.02)], cut=0.58), 'main', 'head', **BACK)
    b.add(tube([(0.010, 0.050, 1.235), (0.022, 0.050, 1.285), (0.050, 0.052, 1.350), (0.130, 0.055, 1.430), (0.245, 0.055, 1.450), (0.345, 0.050, 1.370), (0.385, 0.045, 1.240)],
               [0.070, 0.112, 0.127, 0.100, 0.072, 0.044, 0.0], sides=8), 'main', 'tail')


def collared(b):
    """A collar like a fan, hair drawn back from the brow."""
    head(b, eyes='narrow', height=1.0)
    brows(b, 'hair', 1.065, 22, 0.016)
    nape(b, 'hair', 0.84)
    crop(b, 'hair', 1.115, 1.0)
    b.add(plate([(-0.070, 0.05), (0.070, 0.05), (0.0, -0.055)], 0.030), 'hair', 'head', at=(0, -0.172, 1.118))
    goatee(b, 'hair', 0.76)
    moustache(b, 'hair', 0.085, 0.030, 0.900)
    fan = [(-0.10, -0.02), (0.10, -0.02), (0.30, 0.10), (0.425, 0.34), (0.395, 0.53), (0.290, 0.47), (0.225, 0.60), (0.115, 0.52), (0.0, 0.64), (-0.115, 0.52), (-0.225, 0.60), (-0.290, 0.47), (-0.395, 0.53), (-0.425, 0.34), (-0.30, 0.10)]
    b.add(plate(fan, 0.030), 'main', 'chest', at=(0, 0.205, 0.79), turn=(-6, 0, 0))
    b.add(plate([(x * 0.84, 0.03 + z * 0.84) for x, z in fan], 0.030), 'second', 'chest', at=(0, 0.195, 0.79), turn=(-6, 0, 0))


def student(b):
    """A flat square cap on curls."""
    head(b, eyes='wide')
    nape(b, 'hair', 0.86)
    for x, y, z, r in ((0.195, -0.06, 1.05, 0.075), (0.215, 0.02, 0.96, 0.080), (0.12, -0.145, 1.105, 0.062), (0.0, -0.160, 1.115, 0.058)):
        b.add(loft([(r * 0.6, -r * 0.9), (r, -r * 0.3), (r, r * 0.35), (r * 0.55, r * 0.9)], cut=0.55), 'hair', 'head', at=(x, y, z), both=x > 0)
    b.add(loft([(0.190, 0.180, 1.12), (0.180, 0.170, 1.225)]), 'main', 'head')
    b.add(loft([(0.345, 0.345, -0.018), (0.345, 0.345, 0.018)], sides=4), 'main_light', 'head', at=(0, 0.0, 1.245), turn=(-9, 4, 0))
    b.add(loft([(0.020, 0.0), (0.020, 0.022)], sides=6), 'second', 'head', at=(0, 0.0, 1.262))
    b.add(loft([(0.034, 0.0), (0.018, 0.10), (0.010, 0.24)], sides=5), 'second', 'head', at=(0.285, -0.09, 1.015))


def crescent(b):
    """She wears the moon, and a star in it."""
    head(b, eyes='smiling')
    nape(b, 'hair', 0.76)
    crop(b, 'hair', 1.105, 1.05)
    moon = [(0.235 * math.cos(math.radians(a)), 0.235 * math.sin(math.radians(a))) for a in range(-235, 56, 29)]
    inner = [(0.190 * math.cos(math.radians(a)), 0.085 + 0.180 * math.sin(math.radians(a))) for a in range(32, -213, -35)]
    b.add(plate(moon + inner, 0.044, rim=0.97), 'gold', 'head', at=(0, -0.060, 1.410), scale=0.9)
    b.add(loft([(0.0, -0.062), (0.050, 0.0), (0.0, 0.062)], sides=6), 'beard', 'head', at=(0, -0.060, 1.455))
    b.add(loft([(0.198, 0.186, 1.090), (0.208, 0.196, 1.098), (0.208, 0.196, 1.140), (0.198, 0.188, 1.146)]), 'main_light', 'head')
    b.add(loft([(0.028, 0.040, -0.014), (0.036, 0.048, 0.010)], cut=0.62, axis='y'), 'second', 'head', at=(0, -0.200, 1.120))


def toadstool(b):
    """Hat or mushroom, he won't say."""
    head(b, eyes='dots', height=0.985, nose='round')
    beard(b, 'hair', 0.78, 0.155, 0.89)
    nape(b, 'hair', 0.84)
    cap = {'scale': (0.90, 0.92, 1)}    # or his staff would stand in it
    b.add(loft([(0.18, 0.18, 1.075), (0.330, 0.310, 1.060), (0.385, 0.360, 1.110), (0.350, 0.330, 1.215), (0.235, 0.220, 1.315), (0.08, 0.08, 1.355)], cut=0.58),
          lambda c: 'cloth' if c.z < 1.07 else 'main', 'head', **cap)
    for x, y, z, r, up, way in ((-0.060, -0.345, 1.163, 0.052, 18, 0), (0.070, -0.275, 1.265, 0.046, 43, 0), (0.268, -0.245, 1.163, 0.056, 18, 45), (-0.268, -0.245, 1.170, 0.044, 18, -45),
                                (-0.200, -0.185, 1.272, 0.052, 43, -45), (0.365, 0.0, 1.163, 0.050, 18, 90), (-0.365, 0.02, 1.163, 0.052, 18, -90)):
        b.add(loft([(r * 0.8, r * 0.8, -0.016), (r, r, 0.012)], cut=0.6, axis='y'), 'second', 'head', at=(x * 0.90, y * 0.92, z), turn=(-up, 0, way))


# ---------------------------------------------------------------- clerics; each bears a light on the head

def candle(b, at, tall, size=0.072):
    b.add(loft([(0.030, 0.0), (0.030, tall)], sides=6), 'wax', 'head', at=at)
    b.burn(size, 'flame', at=(at[0], at[1], at[2] + tall + 0.004))


def candles(b):
    """A crown of candles."""
    head(b, height=0.99)
    nape(b, 'hair', 0.85)
    b.add(loft([(0.205, 0.198, 1.085), (0.224, 0.216, 1.095), (0.228, 0.220, 1.135), (0.205, 0.198, 1.145)], cut=0.55), 'gold', 'head')
    b.add(loft([(0.196, 0.188, 1.12), (0.200, 0.192, 1.18), (0.160, 0.154, 1.265), (0.08, 0.08, 1.31)], cut=0.55), 'main_light', 'head')
    for i in range(5):
        a = math.radians(-90 + 72 * i)
        candle(b, (0.212 * math.cos(a), 0.206 * math.sin(a), 1.125), 0.12 + 0.025 * (i % 2))


def mitred(b):
    """The tallest hat of all, with the flame on its brow."""
    head(b, eyes='dots', height=0.985, nose='round')
    nape(b, 'hair', 0.86)
    brows(b, 'hair', 1.045, -10, 0.018)
    beard(b, 'hair', 0.70, 0.150, 0.90)
    b.add(loft([(0.192, 0.180, 1.075), (0.208, 0.196, 1.085), (0.212, 0.200, 1.140), (0.200, 0.188, 1.146)]), 'gold', 'head')
    front = [(-0.195, 0.0), (0.195, 0.0), (0.230, 0.16), (0.130, 0.29), (0.0, 0.39), (-0.130, 0.29), (-0.230, 0.16)]
    b.add(plate(front, 0.060, rim=0.93), 'main_light', 'head', at=(0, -0.120, 1.130), turn=(-10, 0, 0))
    b.add(plate(front, 0.060, rim=0.93), 'main', 'head', at=(0, 0.115, 1.130), turn=(10, 0, 180))
    b.add(plate([(-0.135, 0.055), (0.135, 0.055), (0.150, 0.145), (0.085, 0.225), (0.0, 0.290), (-0.085, 0.225), (-0.150, 0.145)], 0.03), 'second', 'head', at=(0, -0.150, 1.130), turn=(-10, 0, 0))
    b.add(emblem(0.165, 0.030), 'main', 'head', at=(0, -0.142, 1.270), turn=(-10, 0, 0))
    b.burn(0.085, 'flame', at=(0, 0.0, 1.440))


def veiled(b):
    """White linen about the face, a long veil over it."""
    head(b, eyes='smiling', height=0.99)
    b.add(loft([(0.120, 0.110, 0.79), (0.196, 0.180, 0.825), (0.200, 0.180, 0.895)]), 'beard', 'head')
    b.add(loft([(0.030, 0.070, 0.86), (0.036, 0.085, 1.12)], cut=0.5), 'beard', 'head', at=(0.178, -0.070, 0), both=True)
    b.add(loft([(0.190, 0.178, 1.070), (0.208, 0.198, 1.080), (0.208, 0.198, 1.140), (0.195, 0.185, 1.150)]), 'beard', 'head')
    b.add(loft([(0.205, 0.190, 1.125, 0, 0.01), (0.222, 0.205, 1.160, 0, 0.015), (0.185, 0.175, 1.250, 0, 0.02), (0.09, 0.09, 1.290, 0, 0.02)]), 'main_light', 'head')
    b.add(loft([(0.295, 0.090, 0.640, 0, 0.155), (0.285, 0.115, 0.76, 0, 0.130), (0.240, 0.125, 0.95, 0, 0.105), (0.226, 0.130, 1.16, 0, 0.095)], cut=0.5), 'main', 'head')
    candle(b, (0, -0.03, 1.275), 0.070, 0.100)


def haloed(b):
    """A ring of brass behind the head, a flame at each end of it."""
    head(b, eyes='dots', height=0.995)
    crop(b, 'hair', 1.105, 1.0)
    nape(b, 'hair', 0.86)
    n = 12
    ring = [(0.375 * math.cos(2 * math.pi * (i + 0.5) / n), 0.375 * math.sin(2 * math.pi * (i + 0.5) / n)) for i in range(n)]
    for i in range(n):
        (x, z), (u, w) = ring[i], ring[(i + 1) % n]
        b.add(plate([(x, z), (u, w), (u * 0.78, w * 0.78), (x * 0.78, z * 0.78)], 0.034), 'gold', 'head', at=(0, 0.16, 1.085))
    b.add(loft([(0.198, 0.186, 1.095), (0.206, 0.194, 1.102), (0.206, 0.194, 1.128), (0.198, 0.188, 1.134)]), 'main_light', 'head')
    for a in (90, 42, 138, 0, 180):
        x, z = 0.375 * math.cos(math.radians(a)), 0.375 * math.sin(math.radians(a))
        b.burn(0.078, 'flame', at=(x, 0.16, 1.085 + z + 0.005))


def monk(b):
    """He shaved the place for his candle himself."""
    head(b, eyes='smiling', height=0.99, nose='round')
    b.add(loft([(0.176, 0.165, 1.10), (0.170, 0.160, 1.195), (0.115, 0.110, 1.255), (0.04, 0.04, 1.268)]), 'skin', 'head')
    b.add(loft([(0.186, 0.176, 1.085), (0.214, 0.204, 1.095), (0.218, 0.208, 1.160), (0.186, 0.176, 1.185)]), 'hair', 'head')
    nape(b, 'hair', 0.86)
    jaw(b, 'hair', 0.915)
    beard(b, 'hair', 0.74, 0.150, 0.89)
    b.add(loft([(0.06, 0.06, 1.255), (0.075, 0.07, 1.268), (0.045, 0.045, 1.285)], sides=6), 'wax', 'head')
    candle(b, (0, 0, 1.26), 0.125, 0.115)


def cowled(b):
    """A pilgrim; the hood is wide, the lamp on its brow small."""
    head(b, eyes='dots', height=0.995, nose='long')
    goatee(b, 'hair', 0.78)
    crop(b, 'hair', 1.085)
    b.add(loft([(0.190, 0.215, -0.05), (0.198, 0.222, -0.170), (0.246, 0.272, -0.180), (0.272, 0.292, -0.05), (0.255, 0.270, 0.10, 0, 0.0), (0.15, 0.16, 0.220, 0, -0.01)], axis='y', cut=0.6),
          lambda c: 'second_dark' if c.y < -0.04 and abs(c.x) < 0.197 and abs(c.z) < 0.221 else 'main_light' if c.y < -0.165 else 'second' if c.y < -0.02 else 'main', 'head', at=(0, 0, 1.080))
    b.add(loft([(0.030, 0.0), (0.058, 0.016), (0.058, 0.034), (0.034, 0.040)], sides=6), 'gold', 'head', at=(0, -0.150, 1.345))
    b.burn(0.110, 'flame', at=(0, -0.150, 1.382))


def wreathed(b):
    """Leaves in the hair, and lights between them."""
    head(b, eyes='wide', height=0.995)
    nape(b, 'hair', 0.70)
    locks(b, 'hair', 0.60)
    crop(b, 'hair', 1.100, 1.04)
    for i in range(12):
        a = math.radians(30 * i - 90)
        b.add(plate([(-0.060, 0.0), (0.0, -0.036), (0.075, 0.030), (0.0, 0.052)], 0.030, rim=0.8), 'fern' if i % 2 else 'fern_dark', 'head',
              at=(0.212 * math.cos(a), 0.202 * math.sin(a), 1.130 + 0.014 * (i % 2)), turn=(14, -24, math.degrees(a) + 90))
    for a in (-90, -25, 205):
        x, y = 0.215 * math.cos(math.radians(a)), 0.205 * math.sin(math.radians(a))
        b.add(loft([(0.018, 0.0), (0.052, 0.035), (0.030, 0.050)], sides=6), 'beard', 'head', at=(x, y, 1.155))
        b.burn(0.080, 'flame', at=(x, y, 1.205))


def stove(b):
    """A tall black hat with a veil behind, and a grey beard to the belt."""
    head(b, eyes='narrow', height=0.985, nose='long')
    brows(b, 'hair', 1.042, 14, 0.022)
    beard(b, 'hair', 0.56, 0.150, 0.90)
    b.add(loft([(0.190, 0.178, 1.065), (0.196, 0.184, 1.075), (0.222, 0.208, 1.375), (0.200, 0.190, 1.390)]), 'second', 'head')
    b.add(loft([(0.198, 0.186, 1.075), (0.208, 0.196, 1.080), (0.212, 0.200, 1.125), (0.200, 0.190, 1.130)]), 'main_light', 'head')
    b.add(loft([(0.260, 0.075, 0.700, 0, 0.170), (0.235, 0.105, 0.95, 0, 0.120), (0.226, 0.115, 1.25, 0, 0.105)], cut=0.5), 'main', 'head')
    b.add(emblem(0.17, 0.030), 'gold', 'head', at=(0, -0.205, 1.245), turn=(-4, 0, 0))
    candle(b, (0, 0, 1.375), 0.045, 0.100)


# ---------------------------------------------------------------- who they are: skin, hair, second colour; what else a colour of the class becomes

PEOPLE = {
    'archer': [(hooded, 'tan', 'chestnut', 'olive_cloth'), (merry, 'fair', 'ginger', 'fern'), (braided, 'pale', 'blond', 'ivory'), (fox, 'olive', 'black', 'coal'),
               (ranger, 'tan', 'black', 'saffron'), (mohawk, 'umber', 'ginger', 'teal'), (antlers, 'rosy', 'auburn', 'fern'), (masked, 'deep', 'black', 'saffron')],
    'cleric': [(candles, 'brown', 'silver', 'ivory'), (mitred, 'rosy', 'silver', 'saffron'), (veiled, 'fair', 'chestnut', 'ivory'), (haloed, 'deep', 'black', 'saffron'),
               (monk, 'tan', 'ginger', 'olive_cloth'), (cowled, 'olive', 'chestnut', 'ivory', {'second': 'leather', 'second_dark': 'leather_dark'}), (wreathed, 'pale', 'blond', 'fern'), (stove, 'umber', 'grey', 'coal')],
    'knight': [(visored, 'tan', 'chestnut', 'plum'), (horned, 'rosy', 'ginger', 'ivory', {'steel': 'leather', 'steel_dark': 'leather_dark'}), (bucket, 'tan', 'chestnut', 'ivory'), (kettle, 'tan', 'silver', 'olive_cloth', {'steel': 'olive_cloth'}),
               (crested, 'deep', 'black', 'ivory', {'steel': 'brass'}), (maiden, 'fair', 'blond', 'teal'), (winged, 'umber', 'auburn', 'coal', {'steel': 'coal', 'steel_dark': 'iron'}), (beaked, 'tan', 'chestnut', 'saffron', {'steel_dark': 'iron'})],
    'mage': [(pointed, 'tan', 'silver', 'plum'), (turbaned, 'umber', 'black', 'saffron'), (scholar, 'rosy', 'silver', 'fern'), (witch, 'fair', 'violet', 'plum'),
             (collared, 'olive', 'black', 'saffron'), (student, 'brown', 'ginger', 'ivory'), (crescent, 'deep', 'black', 'teal'), (toadstool, 'pale', 'chestnut', 'ivory')],
}
