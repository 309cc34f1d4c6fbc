"""The floors of the battle tower, seen straight from the front: they stand above each other, and behind their window is whoever holds them.

    blender -b -P floors.py -- DIR [NAME ...]    writes DIR/floor-wood.png and so on, 600 x 312, DIR/floor-crown.png and DIR/floor-foot.png
    pngquant --force --strip --ext .png --quality 80-95 --speed 1 DIR/*.png
"""
import bpy, math, os, random, sys
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import kit
from products import TOWER, slab, soft

WIDE, HIGH, RIM = 2.0, 1.04, 0.14          # a floor and the ledge on which it stands, which is a little wider
HALF, FOOT, SPRING = 0.37, 0.2, 0.6       # its window
LOOK = {'wood': 1, **{name: 5 for name in list(TOWER)[1:]}}    # rows of stones, or planks


def shaded(colour, light):
    return '#' + ''.join('%02X' % min(255, round(int(colour[i:i + 2], 16) * light)) for i in (1, 3, 5))


def is_open(x, z):
    return abs(x) < HALF + 0.05 and FOOT < z < SPRING or (x / (HALF + 0.05)) ** 2 + max(0, z - SPRING) ** 2 / (HALF + 0.05) ** 2 < 1 and z > FOOT


def stone(a, b, low, top, colour):
    """Part of a round wall, from one angle to another, as seen from -y; the window cuts it."""
    middle = (a + b) / 2
    if is_open(0.92 * math.sin(middle), (low + top) / 2):
        return
    points = [(r * math.sin(t), -r * math.cos(t), z) for z in (low, top) for r, t in ((0.94, a), (0.94, b), (0.82, b), (0.82, a))]
    soft(kit.solid('stone', points, [(0, 1, 5, 4), (1, 2, 6, 5), (3, 0, 4, 7), (4, 5, 6, 7), (3, 2, 1, 0), (2, 3, 7, 6)], colour), 0.018)


def wall(main, rows, chance):
    if rows == 1:
        count, step = 21, (HIGH - RIM)
        for i in range(count):
            a, b = ((k / count - 0.5) * math.pi for k in (i + 0.03, i + 0.97))
            tone = shaded(main, chance.uniform(0.8, 1.1))
            if abs(0.9 * math.sin((a + b) / 2)) < HALF + 0.04:
                for low, top in ((RIM, FOOT + 0.03), (SPRING + HALF + 0.01, HIGH)):
                    if top > low:
                        points = [(r * math.sin(t), -r * math.cos(t), z) for z in (low, top) for r, t in ((0.94, a), (0.94, b), (0.82, b), (0.82, a))]
                        soft(kit.solid('plank', points, [(0, 1, 5, 4), (1, 2, 6, 5), (3, 0, 4, 7), (4, 5, 6, 7), (3, 2, 1, 0), (2, 3, 7, 6)], tone), 0.01)
            else:
                points = [(r * math.sin(t), -r * math.cos(t), z) for z in (RIM, HIGH) for r, t in ((0.94, a), (0.94, b), (0.82, b), (0.82, a))]
                soft(kit.solid('plank', points, [(0, 1, 5, 4), (1, 2, 6, 5), (3, 0, 4, 7), (4, 5, 6, 7), (3, 2, 1, 0), (2, 3, 7, 6)], tone), 0.01)
        return
    step, count = (HIGH - RIM) / rows, 11
    for level in range(rows):
        low = RIM + level * step
        for i in range(-1, count + 1):
            a, b = ((k / count - 0.5) * math.pi for k in (i + 0.5 * (level % 2) + 0.03, i + 0.5 * (level % 2) + 0.97))
            a, b = max(a, -math.pi / 2), min(b, math.pi / 2)
            if b - a > 0.05:
                stone(a, b, low + 0.008, low + step - 0.008, shaded(main, chance.uniform(0.8, 1.1)))


def arch(dark, light):
    """The frame of the window, and the sill below it."""
    count, thick = 9, 0.1
    for i in range(count):
        a, b = (math.pi * (k + g) / count for k, g in ((i, 0.04), (i + 1, -0.04)))
        slab('arch', [(r * math.cos(t), SPRING + r * math.sin(t)) for r, t in ((HALF, a), (HALF + thick, a), (HALF + thick, b), (HALF, b))], 0.2,
             shaded(dark, light[i % 2]), 0.012, at=(0, -0.92, 0))
    for side in (-1, 1):
        for i in range(2):
            low = FOOT + i * (SPRING - FOOT) / 2
            x = sorted((side * HALF, side * (HALF + thick + 0.03 * (i % 2))))
            slab('jamb', [(x[0], low + 0.008), (x[1], low + 0.008), (x[1], low + 0.192), (x[0], low + 0.192)], 0.2, shaded(dark, light[i % 2]), 0.012, at=(0, -0.92, 0))
    soft(kit.box('sill', (2 * HALF + 0.36, 0.26, 0.07), shaded(dark, 1.15), at=(0, -0.96, FOOT - 0.02)), 0.015)


def back(colour):
    """What one sees between the stones."""
    steps = [math.radians(180 - 15 * i) for i in range(13)]
    inner = [(-HALF - 0.02, FOOT - 0.02)] + [((HALF + 0.02) * math.cos(t), SPRING + (HALF + 0.02) * math.sin(t)) for t in steps] + [(HALF + 0.02, FOOT - 0.02)]
    outer = [(-0.84, 0.03)] + [(max(-0.84, min(0.84, 2.4 * math.cos(t))), min(HIGH, SPRING + 2.4 * math.sin(t))) for t in steps] + [(0.84, 0.03)]
    points = [(x, -math.sqrt(0.85 ** 2 - x * x), z) for x, z in inner + outer]
    n = len(inner)
    kit.solid('back', points, [(i, (i + 1) % n, (i + 1) % n + n, i + n) for i in range(n)], colour)


def ledge(colour, low, high, radius):
    count = 13
    for i in range(count):
        a, b = ((k / count - 0.5) * math.pi for k in (i + 0.02, i + 0.98))
        points = [(r * math.sin(t), -r * math.cos(t), z) for z in (low, high) for r, t in ((radius, a), (radius, b), (0.8, b), (0.8, a))]
        soft(kit.solid('ledge', points, [(0, 1, 5, 4), (1, 2, 6, 5), (3, 0, 4, 7), (4, 5, 6, 7), (3, 2, 1, 0), (2, 3, 7, 6)], shaded(colour, 1.0 if i % 2 else 1.1)), 0.015)


def lump(size, colour, at, seed, rough=0.16):
    """A rock, or a bush: round, but not quite."""
    chance = random.Random(seed)
    bpy.ops.mesh.primitive_ico_sphere_add(subdivisions=2, radius=1, location=at, rotation=(chance.random() * 3, chance.random() * 3, chance.random() * 3))
    thing = bpy.context.object
    for v in thing.data.vertices:
        v.co *= chance.uniform(1 - rough, 1 + rough)
    bpy.context.view_layer.update()
    thing.scale = size
    thing.data.materials.append(kit.material(colour))
    return thing


def fire(at, size, power):
    for tall, wide, colour, glow, y in ((1.0, 0.42, '#FF9A2E', 1.0, 0), (0.72, 0.28, '#FFD35E', 1.3, -0.3), (0.44, 0.16, '#FFF6DA', 1.6, -0.5)):
        profile = [(0, 0), (wide * 0.8, 0.16 * tall), (wide, 0.32 * tall), (wide * 0.62, 0.6 * tall), (wide * 0.2, 0.86 * tall), (0, tall)]
        kit.rings('flame', [(r * size, z * size) for r, z in profile], colour, sides=7, at=(at[0], at[1] + y * size, at[2]), glow=glow)
    lamp((at[0], at[1] - 0.5 * size, at[2] + 0.5 * size), power)


def lamp(at, power, colour='#FF9A3C', radius=0.12):
    data = bpy.data.lights.new('lamp', 'POINT')
    data.energy, data.color, data.shadow_soft_size = power, kit.linear(colour)[:3], radius
    thing = bpy.data.objects.new('lamp', data)
    thing.location = at
    bpy.context.scene.collection.objects.link(thing)


def crown(light, dark, chance):
    """What ends the tower above: its beacon burns between the teeth."""
    ledge(dark, 0.0, 0.1, 1.0)
    soft(kit.rings('bowl', [(0.2, 0.1), (0.16, 0.2), (0.34, 0.34), (0.36, 0.4)], '#4A4550', sides=12), 0.01)
    fire((0, -0.1, 0.36), 0.42, 9)
    for i in range(9):
        a, b = ((k / 9 - 0.5) * math.pi for k in (i + 0.06, i + 0.94))
        top = 0.36 if i % 2 == 0 else 0.2
        points = [(r * math.sin(t), -r * math.cos(t), z) for z in (0.1, top) for r, t in ((0.97, a), (0.97, b), (0.8, b), (0.8, a))]
        soft(kit.solid('tooth', points, [(0, 1, 5, 4), (1, 2, 6, 5), (3, 0, 4, 7), (4, 5, 6, 7), (3, 2, 1, 0), (2, 3, 7, 6)], shaded(light, chance.uniform(0.85, 1.1))), 0.02)


def foot(light, dark, chance):
    """What it stands on: two steps of stone on a knoll, with rocks, bushes and candles round them."""
    for low, high, radius in ((-0.13, 0.0, 1.07), (-0.28, -0.13, 1.17)):
        ledge(light, low, high, radius)
    nx, ny = 26, 8
    def at(i, j):
        x, y = (i / nx - 0.5) * 4.9, -0.7 - 0.26 * j
        away = max(0, abs(x) - 0.9) / 1.5 + 3 * max(0, abs(x) - 1.75)      # steep at its ends, else the picture would cut them
        return (x + 0.06 * math.sin(7 * i + 3 * j), y, -0.2 - 0.26 * away ** 1.3 - 0.34 * (j / 5) ** 1.1 + 0.03 * math.sin(5 * i + 11 * j))
    for i in range(nx):
        for j in range(ny):
            a, b, c, d = at(i, j), at(i + 1, j), at(i + 1, j + 1), at(i, j + 1)
            for three in ((a, c, b), (a, d, c)):
                kit.solid('grass', three, [(0, 1, 2)], shaded(chance.choice(('#4F6B3C', '#5A7340', '#48633A', '#66703F')), chance.uniform(0.85, 1.05)))
    for x, z, size, tone in ((-1.28, -0.2, 0.24, 1.0), (-1.62, -0.34, 0.17, 0.9), (1.3, -0.22, 0.22, 0.95), (1.66, -0.36, 0.15, 1.05), (-0.66, -0.4, 0.1, 1.0), (0.5, -0.42, 0.13, 0.92), (-2.0, -0.5, 0.1, 1.0)):
        lump((size * 1.25, size, size), shaded('#8E9088', tone), (x, -1.4, z), int(100 * abs(x)), 0.1)
    for x, z, size in ((-1.0, -0.3, 0.17), (-1.9, -0.38, 0.16), (1.02, -0.32, 0.14), (1.95, -0.42, 0.17)):
        lump((size * 1.2, size, size), '#567D3E', (x, -1.55, z), int(77 * abs(x)), 0.14)
    for x, z, tall in ((-1.46, -0.34, 0.2), (-1.34, -0.38, 0.13), (1.5, -0.38, 0.17), (-0.36, -0.42, 0.12), (0.2, -0.44, 0.16), (0.3, -0.46, 0.1)):
        soft(kit.rings('candle', [(0.05, 0), (0.045, tall)], '#E8DCBC', sides=9, at=(x, -1.8, z)), 0.008)
        fire((x, -1.8, z + tall), 0.13, 1.6)


def picture(path, high, wide=WIDE, low=0.0):
    """By the light of a moon that stands behind it at the left."""
    kit.sun(4.6, (62, 0, -60), '#C8D8FF')
    kit.sky('#7C90B8', 0.78)
    eye = kit.camera((0, -6, low + high / 2), (0, 0, low + high / 2))
    eye.data.type, eye.data.ortho_scale = 'ORTHO', wide
    bpy.context.scene.render.threads_mode, bpy.context.scene.render.threads = 'FIXED', 2
    kit.picture(path, round(300 * wide), round(300 * high), 48, clear=True)


def main():
    folder, *names = sys.argv[sys.argv.index('--') + 1:]
    os.makedirs(folder, exist_ok=True)
    for name, (light, dark) in TOWER.items():
        if names and name not in names:
            continue
        kit.reset()
        if name in ('silver', 'gold', 'platinum'):
            light, dark = shaded(light, 0.76), shaded(dark, 0.76)      # the moon makes bright ones white
        wall(light, LOOK[name], random.Random(4))
        back(shaded(dark, 0.5))
        arch(dark, (1.05, 1.25))
        ledge(dark, -0.02, RIM, 0.99)
        lamp((0, -1.3, SPRING - 0.1), 7)
        picture(os.path.abspath('%s/floor-%s.png' % (folder, name)), HIGH)
    for name, build, high, wide, low in (('crown', crown, 0.8, WIDE, 0.0), ('foot', foot, 0.9, 4.6, -0.8)):
        if not names or name in names:
            kit.reset()
            build(*TOWER['stone'], random.Random(2))
            picture(os.path.abspath('%s/floor-%s.png' % (folder, name)), high, wide, low)


if __name__ == '__main__':
    main()
