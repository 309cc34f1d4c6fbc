"""What stands on the stages of the menus: a plinth, and around it what each class and each companion feels at home with.

    blender -b -P stages.py -- export DIR            one GLB for each piece
    blender -b -P stages.py -- sheet FILE W H [N]    all of them in one picture

Made like the pieces of the board. One feels at home on the side away from the camera, at y = 1 and beyond.
"""
import math, os, sys
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import board, kit
from board import circle, paint, piece, place, rectangle

OWN = set(board.PIECES)


@piece('plinth', foot=0)
def plinth(shape):
    """Low enough for a panel: one step of stone with a thin line of gold."""
    shape.slab(circle(0.86, 14), -0.16, 0.0, paint('stone', 0.82), side=paint('stone_dark', 0.95), bevel=0.05)
    board.band(shape, circle(0.74, 28), circle(0.715, 28), paint('gold'), paint('gold'), 0.004)


@piece('pole', foot=0.2)
def pole(shape):
    """Carries the banner of a commander; its cloth is a picture."""
    shape.slab(circle(0.2, 8), 0, 0.1, 'stone_dark', bevel=0.03)
    shape.bar((0, 0.06, 0.05), (0, 0.06, 2.72), 0.06, 'wood_dark')
    shape.bar((-0.5, 0.04, 2.66), (0.5, 0.04, 2.66), 0.05, 'wood')
    for x in (-0.52, 0.52):
        shape.rock(0.05, 'gold', at=place((x, 0.04, 2.66)))
    shape.lathe([(0.03, 0), (0.07, 0.07), (0.0, 0.2)], 'gold', 6, at=place((0, 0.06, 2.7)))


@piece('butt', foot=0.2)
def butt(shape):
    """Straw on three legs, for archers."""
    for x, y in ((-0.3, -0.12), (0.3, -0.12), (0, 0.42)):
        shape.bar((x, y, 0), (x * 0.3, 0.02, 1.0), 0.06, 'wood')
    at = place((0, -0.08, 0.74), (78, 0, 0))
    for radius, high, colour in ((0.46, 0.10, '#D9B56A'), (0.37, 0.112, 'wax'), (0.27, 0.124, 'red'), (0.16, 0.136, 'wax'), (0.07, 0.148, 'red')):
        shape.lathe([(radius, 0), (radius, high)], colour, 14, at=at)
    for x, z, lean in ((0.08, 0.05, 8), (-0.14, 0.12, -6), (0.02, -0.16, 3)):
        shaft = at @ place((x, z, 0.1), (lean, lean, 0))
        shape.bar((0, 0, 0), (0, 0, 0.4), 0.022, 'wood_dark', shaft)
        for turn in (0, 90):
            shape.sheet([(-0.045, 0.28), (0.045, 0.28), (0.045, 0.38), (0, 0.4), (-0.045, 0.38)], 0.012, 'blue', shaft @ place(turn=(0, 0, turn)))


@piece('books', foot=0.1)
def books(shape):
    """What mages leave lying about, and the candle by which they read."""
    z = 0
    for w, d, h, colour, turn in ((0.62, 0.46, 0.12, 'blue_dark', 6), (0.54, 0.42, 0.1, 'leather', -14), (0.56, 0.4, 0.13, '#5B3F7A', 10), (0.44, 0.34, 0.08, 'autumn', -4)):
        at = place((0, 0, z), (0, 0, turn))
        shape.box((w, d, 0.02), colour, at=at)
        shape.box((w - 0.05, d - 0.05, h - 0.04), 'wax', at=at @ place((0.01, 0, 0.02)))
        shape.box((w, d, 0.02), colour, at=at @ place((0, 0, h - 0.02)))
        shape.box((0.03, d, h), colour, at=at @ place((-w / 2, 0, 0)))
        z += h
    shape.candle(0.26, 0.06, place((0.02, 0.02, z)))
    open_at = place((0.62, -0.1, 0), (0, 0, -22))
    for k in (-1, 1):
        shape.box((0.3, 0.4, 0.025), 'leather_dark', at=open_at @ place((k * 0.15, 0, 0.02), (0, -k * 9, 0)))
        shape.box((0.27, 0.36, 0.05), 'wax', at=open_at @ place((k * 0.14, 0, 0.035), (0, -k * 9, 0)))


@piece('perch', foot=0.2)
def perch(shape):
    """A dead branch with a lantern, for whoever comes down to it from the air."""
    shape.lathe([(0.2, 0), (0.13, 0.12), (0.1, 0.7), (0.08, 1.25), (0.05, 1.5)], 'wood_dark', 7)
    for start, end, thick in (((0, 0, 0.95), (0.62, -0.05, 1.28), 0.08), ((0.5, -0.04, 1.2), (0.72, 0.1, 1.55), 0.05), ((0, 0, 1.2), (-0.45, 0.1, 1.62), 0.06), ((-0.3, 0.06, 1.45), (-0.62, -0.04, 1.5), 0.04)):
        shape.bar(start, end, thick, 'wood_dark')
    shape.bar((0.5, -0.05, 1.2), (0.5, -0.05, 1.02), 0.02, 'iron')
    at = place((0.5, -0.05, 0.72))
    shape.lathe([(0.1, 0.0), (0.12, 0.03), (0.09, 0.05)], 'brass', 6, at=at)
    shape.lathe([(0.12, 0.24), (0.0, 0.32)], 'brass', 6, at=at)
    shape.flame(0.07, at @ place((0, 0, 0.09)), glow=0.6)
    for x, y, z, s in ((0.66, 0.1, 1.55, 0.13), (-0.5, 0.08, 1.62, 0.15), (-0.05, 0.02, 1.55, 0.12)):
        shape.rock((s, s, s * 0.7), 'autumn', at=place((x, y, z)))


@piece('den', foot=0.2)
def den(shape):
    """A hollow log with moss, for a fox."""
    at = place((0.1, 0.1, 0.3), (0, 90, 12))
    shape.lathe([(0.3, -0.62), (0.34, -0.3), (0.33, 0.3), (0.3, 0.62)], 'wood', 10, at=at)
    shape.lathe([(0.24, 0.0), (0.0, 0.002)], paint('wood_dark', 0.25), 10, at=at @ place((0, 0, 0.625)))
    for x, y, z, s in ((-0.25, 0.05, 0.6, 0.2), (0.1, 0.12, 0.62, 0.24), (0.36, 0.02, 0.56, 0.16)):
        shape.rock((s, s * 0.8, s * 0.4), 'leaf', at=place((x, y, z)))
    for x, h in ((-0.5, 0.12), (-0.62, 0.08)):
        shape.lathe([(0.03, 0), (0.025, h)], 'wax', 6, at=place((x, -0.32, 0)))
        shape.lathe([(0.09, 0), (0.07, 0.05), (0.0, 0.08)], 'red_light', 8, at=place((x, -0.32, h)))


@piece('patch', foot=0.1)
def patch(shape):
    """Earth with carrots, for a hare."""
    shape.slab(circle(0.62, 12, squash=0.62), -0.02, 0.1, paint('wood_dark', 1.1), bevel=0.05)
    for i, (x, y) in enumerate(((-0.36, -0.06), (-0.08, 0.12), (0.2, -0.1), (0.42, 0.08))):
        shape.lathe([(0.07, 0), (0.085, 0.07), (0.05, 0.11)], 'autumn', 8, at=place((x, y, 0.09)))
        for k in range(4):
            shape.bar((x, y, 0.18), (x + 0.1 * math.cos(k * 1.7 + i), y + 0.1 * math.sin(k * 1.7 + i), 0.4 + 0.03 * k), 0.03, 'leaf')


@piece('hearth', foot=0.1)
def hearth(shape):
    """Stones that never cool, for a salamander."""
    for i in range(8):
        a = 2 * math.pi * i / 8
        shape.rock((0.17, 0.15, 0.14 + 0.03 * (i % 3)), 'stone_dark', at=place((0.48 * math.cos(a), 0.36 * math.sin(a), 0.07)))
    shape.slab(circle(0.42, 10, squash=0.75), 0, 0.05, paint('#FF7A1E', 0.35, True))
    for x, y, s in ((-0.14, 0.05, 0.13), (0.16, -0.04, 0.12), (0.02, 0.12, 0.1)):
        shape.rock(s, paint('#3A2A26'), at=place((x, y, 0.06)))
    for x, y, s in ((0.0, -0.02, 0.12), (-0.2, -0.1, 0.07), (0.22, 0.12, 0.08)):
        shape.flame(s, place((x, y, 0.08)))


@piece('pass', foot=0)
def season_pass(shape):
    """The book of a season. Its origin is its middle: it floats and turns."""
    shape.slab(rectangle(0.86, 0.2), -0.58, 0.58, '#EFE6D0', at=place((0.02, 0, 0)))
    for y in (-0.13, 0.13):
        shape.box((0.98, 0.07, 1.28), '#C9531F', 0.02, place((0, y, -0.64)))
    shape.box((0.08, 0.32, 1.28), '#A23F16', 0.02, place((-0.48, 0, -0.64)))
    for x in (-0.44, 0.44):
        for z in (-0.69, 0.49):
            shape.box((0.2, 0.4, 0.2), 'gold', 0.03, place((x, 0, z)))
    for k in (-1, 1):       # the same on both sides
        at = place((0.02, 0, -0.02), (0, 0, 0 if k < 0 else 180))
        shape.sheet(board.emblem(0.84), 0.05, '#F5BE4C', at @ place((0, -0.18, 0)))
        shape.sheet(board.emblem(0.84), 0.04, paint('#FFF0C0', 0.8, True), at @ place((0, -0.27, -0.05), scale=(0.5, 1, 0.5)))
    shape.glows.append((place((0, -0.3, 0)).to_translation(), 0.9, 'fire'))


def main():
    what, path, *size = sys.argv[sys.argv.index('--') + 1:]
    names = [name for name in board.PIECES if name not in OWN]
    kit.reset()
    if what == 'export':
        board.export(os.path.abspath(path), names)
        return
    width, height, samples = int(size[0]), int(size[1]), int(size[2]) if len(size) > 2 else 32
    for i, name in enumerate(names):
        board.put(name, (i - (len(names) - 1) / 2) * 1.9, 0)
    mood = board.MOODS['hub']
    board.eye((0, -14, 4.4), (0, 0, 0.5), 20, width / height)
    board.glows(0.3)
    board.air(mood)
    board.picture(os.path.abspath(path), width, height, samples, mood)


if __name__ == '__main__':
    main()
