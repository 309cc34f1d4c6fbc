"""What figures are built of: solids as lists of corners and faces, without colour or place."""
import math
import kit
from mathutils import Vector


def loft(profile, sides=8, cut=0.45, axis='z'):
    """Rings stacked along an axis, each (radius, height) or (radius u, radius v, height, shift u, shift v); radius 0 is a point.

    Eight sides make a box with cut corners rather than a regular octagon: a toy's face wants a flat front."""
    vertices, stacked = [], []
    for p in profile:
        ru, rv, t, du, dv = (p[0], p[0], p[1], 0, 0) if len(p) == 2 else tuple(p) + (0,) * (5 - len(p))
        if ru == 0 and rv == 0:
            points = [(0, 0)]
        elif sides == 8:
            c = cut * min(ru, rv)
            a, b = ru - c, rv - c
            points = [(ru, -b), (ru, b), (a, rv), (-a, rv), (-ru, b), (-ru, -b), (-a, -rv), (a, -rv)]
        else:
            points = [(ru * math.cos(a), rv * math.sin(a)) for a in (2 * math.pi * (i + 0.5) / sides - math.pi / 2 for i in range(sides))]
        ring = list(range(len(vertices), len(vertices) + len(points)))
        for u, v in points:
            u, v = u + du, v + dv
            vertices.append({'z': (u, v, t), 'y': (u, t, v), 'x': (t, u, v)}[axis])
        stacked.append(ring)
    faces = kit.skin(stacked, sides)
    return vertices, [f[::-1] for f in faces] if axis == 'y' else faces


def tube(path, radii, sides=6, flat=1.0):
    """A bent rod through points; flat squeezes it across the plane it bends in."""
    path = [Vector(p) for p in path]
    vertices, stacked = [], []
    across = None
    for i, p in enumerate(path):
        along = (path[min(i + 1, len(path) - 1)] - path[max(i - 1, 0)]).normalized()
        if across is None:
            bend = [(path[k + 1] - path[k]).cross(path[k + 2] - path[k + 1]) for k in range(len(path) - 2)]
            across = next((b.normalized() for b in bend if b.length > 1e-6), along.orthogonal().normalized())
        across = (across - along * across.dot(along)).normalized()
        other = along.cross(across)
        r = radii[i]
        ring = list(range(len(vertices), len(vertices) + (sides if r else 1)))
        vertices += [tuple(p + across * r * flat * math.cos(a) + other * r * math.sin(a))
                     for a in (2 * math.pi * (k + 0.5) / sides for k in range(sides))] if r else [tuple(p)]
        stacked.append(ring)
    return vertices, kit.skin(stacked, sides)


def plate(outline, depth, rim=1.0):
    """A flat piece cut from an outline of (x, z), standing upright; rim below 1 bevels its front."""
    n = len(outline)
    cx, cz = sum(p[0] for p in outline) / n, sum(p[1] for p in outline) / n
    vertices = [(cx + (x - cx) * rim, -depth / 2, cz + (z - cz) * rim) for x, z in outline] + [(x, depth / 2, z) for x, z in outline]
    area = sum(outline[i][0] * outline[(i + 1) % n][1] - outline[(i + 1) % n][0] * outline[i][1] for i in range(n))
    faces = [list(range(n)), list(range(2 * n - 1, n - 1, -1))] + [[i, n + i, n + (i + 1) % n, (i + 1) % n] for i in range(n)]
    return vertices, faces if area > 0 else [f[::-1] for f in faces]


def sheet(grid, thick=0.012):
    """Cloth: a grid of points (rows from the top, left to right as seen from behind) with a little thickness towards the front."""
    rows, columns = len(grid), len(grid[0])
    flat = [Vector(p) for line in grid for p in line]
    vertices = [tuple(p) for p in flat] + [tuple(p + Vector((0, -thick, 0))) for p in flat]
    n = len(flat)
    faces, border = [], []
    for r in range(rows - 1):
        for c in range(columns - 1):
            a, b, d, e = r * columns + c, r * columns + c + 1, (r + 1) * columns + c + 1, (r + 1) * columns + c
            faces += [[a, e, d, b], [n + a, n + b, n + d, n + e]]
    border = [c for c in range(columns)] + [r * columns + columns - 1 for r in range(1, rows)] + \
             [(rows - 1) * columns + c for c in range(columns - 2, -1, -1)] + [r * columns for r in range(rows - 2, 0, -1)]
    for i, a in enumerate(border):
        b = border[(i + 1) % len(border)]
        faces.append([a, b, n + b, n + a])
    return vertices, faces


def around(rx, ry, low, high, thick=0.02, cut=0.45):
    """A strip round the front three sides of a cut box: visors and brows; four heights from the right hand to the left."""
    vertices = []
    for grow, heights in ((0.0, low), (thick, low), (thick, high), (0.0, high)):
        c = cut * min(rx, ry)
        a, b = rx - c, ry - c
        line = [(-rx - grow, -b), (-a - grow * 0.4, -ry - grow), (a + grow * 0.4, -ry - grow), (rx + grow, -b)]
        vertices += [(x, y, z) for (x, y), z in zip(line, heights)]
    faces = [[0, 4, 8, 12], [3, 15, 11, 7]]
    for i in range(3):
        faces += [[k * 4 + i, k * 4 + i + 1, ((k + 1) % 4) * 4 + i + 1, ((k + 1) % 4) * 4 + i] for k in range(4)]
    return vertices, faces


def fire(size):
    return loft([(0, -0.06 * size), (0.38 * size, 0.26 * size), (0.46 * size, 0.55 * size), (0.26 * size, 1.12 * size), (0, 1.85 * size)], sides=6)


def emblem(size, depth=0.02):
    """The sign of the lamplit board, worn on cloth and shields."""
    return plate([(x * size, z * size) for x, z in [(0.02, -0.50), (0.30, -0.34), (0.36, -0.04), (0.22, 0.20), (0.02, 0.66), (-0.10, 0.24), (-0.34, 0.02), (-0.30, -0.32)]], depth, rim=0.8)
