"""The cloths of the commanders: in the player's blue, each with his sign, for the flags beside those who come back from a match.

    blender -b -P banners.py -- DIR [KIND ...]    writes DIR/banner-ruvor.png and so on
"""
import math, os, sys
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit

WIDE, TALL, TAIL, ROWS, FOLDS = 1.5, 3.4, 0.55, 7, 6
SIZE = 0.88      # of a sign
OWN = '#2B74B8'  # whoever comes back has played blue


def wave(x, z):
    """The folds; they are deeper towards the hem."""
    return 0.07 * math.sin(4.6 * x + 0.7 * z + 0.5) * (0.45 + 0.2 * -z)


def cloth(colour):
    vertices, faces = [], []
    for row in range(ROWS + 1):
        for i in range(FOLDS + 1):
            x = WIDE * (i / FOLDS - 0.5)
            cut = TAIL * (1 - abs(x) / (WIDE / 2)) * (row / ROWS) ** 3      # two tails
            z = -TALL * row / ROWS + cut
            vertices.append((x, wave(x, z), z))
    for row in range(ROWS):
        for i in range(FOLDS):
            a = row * (FOLDS + 1) + i
            b = a + FOLDS + 1
            faces += [(a, b, b + 1), (a, b + 1, a + 1)] if (row + i) % 2 else [(a, b, a + 1), (a + 1, b, b + 1)]
    kit.solid('cloth', vertices, faces, colour)
    for side in (-1, 1):    # the seams
        edge = [v for v in vertices if abs(v[0] - side * WIDE / 2) < 1e-6]
        seam = [(x - side * inward, y - 0.02, z) for x, y, z in edge for inward in (0, 0.07)]
        kit.solid('seam', seam, [(2 * i, 2 * i + 2, 2 * i + 3, 2 * i + 1) for i in range(ROWS)], 'gold')


def shape(outline, colour='gold', deep=0.06, at=(0, 0)):
    """An outline (x, z), raised from the cloth."""
    n = len(outline)
    front = [(SIZE * x + at[0], -0.1 - deep, SIZE * z + at[1]) for x, z in outline]
    back = [(x, -0.1, z) for x, _, z in front]
    kit.solid('sign', front + back, [list(range(n))] + [(i, i + n, (i + 1) % n + n, (i + 1) % n) for i in range(n)], colour)


def strip(points, width, colour='gold', at=(0, 0)):
    """A band along points."""
    for i, ((x, z), (u, w)) in enumerate(zip(points, points[1:])):
        long = math.hypot(u - x, w - z)
        a, b = -(w - z) / long * width / 2, (u - x) / long * width / 2
        c, d = b * 0.35, -a * 0.35      # its ends overlap
        shape([(x + a - c, z + b - d), (x - a - c, z - b - d), (u - a + c, w - b + d), (u + a + c, w + b + d)], colour, 0.05 + 0.004 * i, at)


def anvil(at):
    shape([(-0.3, -0.42), (0.32, -0.42), (0.32, -0.3), (0.13, -0.18), (0.13, 0), (0.4, 0.12), (0.44, 0.34), (-0.26, 0.34), (-0.6, 0.25), (-0.3, 0.08),
           (-0.11, 0), (-0.11, -0.18), (-0.3, -0.3)], at=at)


def crown(at):
    shape([(-0.42, -0.36), (0.42, -0.36), (0.42, -0.22), (-0.42, -0.22)], at=at)
    shape([(-0.42, -0.16), (0.42, -0.16), (0.54, 0.34), (0.25, 0.08), (0, 0.46), (-0.25, 0.08), (-0.54, 0.34)], at=at)


def crook(at):
    strip([(0.2, -0.62), (0.2, 0.26), (0.13, 0.46), (-0.04, 0.54), (-0.2, 0.46), (-0.26, 0.3)], 0.1, at=at)
    shape([(-0.26, 0.26), (-0.42, 0.06), (-0.36, -0.2), (-0.16, -0.2), (-0.1, 0.06)], at=at)
    shape([(-0.26, 0.14), (-0.33, 0), (-0.26, -0.12), (-0.19, 0)], '#FFF3C8', 0.13, at)


def scythe(at):
    strip([(0.3, -0.62), (0.12, 0.5)], 0.1, at=at)
    shape([(0.2, 0.54), (-0.12, 0.58), (-0.4, 0.42), (-0.56, 0.06), (-0.32, 0.26), (-0.08, 0.34), (0.16, 0.32)], '#E4E9EA', 0.08, at)


BANNERS = {'ruvor': (OWN, anvil), 'rorevo': (OWN, crown), 'viraz': (OWN, crook), 'zevid': (OWN, scythe)}


def main():
    folder, *kinds = sys.argv[sys.argv.index('--') + 1:]
    for kind in kinds or BANNERS:
        colour, sign = BANNERS[kind]
        kit.reset()
        cloth(colour)
        sign((0, -1.2))
        kit.sun(3.4, (52, 0, -38), '#FFE3BC')
        kit.sky('#7FA3BF', 0.8)
        middle = -TALL / 2
        kit.camera((0, -40, middle), (0, 0, middle), 2 * math.degrees(math.atan(TALL / 2 / 40)))
        kit.picture(os.path.abspath('%s/banner-%s.png' % (folder, kind)), 240, 540, 128, clear=True)


main()
