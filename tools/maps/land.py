"""A piece of country made of cells: its ground, what stands on it, and what of it can be walked on.

y runs upwards, as in the game. A thing stands on a footprint of w x d cells, whose lower left cell is named; its
picture rises above the footprint, and who stands behind it is in its shade.
"""
import json
import math
import pathlib

ROOT = pathlib.Path(__file__).resolve().parents[2] / "res"

BLOCKED = set("wkcu")           # water, rock, clouds, darkness

# How many cells a thing covers above its footprint, and how far to the sides.
RISE = {"house": (2, 0), "hall": (4, 0), "pagoda": (8, 0), "tower": (5, 0), "wall": (1, 0), "pine": (3, 1), "willow": (3, 1), "peach": (2, 1),
        "maple": (3, 1), "bamboo": (3, 0), "dead": (2, 0), "peak": (4, 0), "pillar": (4, 0), "arch": (3, 0), "stall": (1, 0), "tomb": (0, 0)}


def table(name):
    return json.loads((ROOT / "config" / (name + ".json")).read_text())


class Dice:
    """Chance that is the same everywhere and always."""

    def __init__(self, seed):
        self.state = seed * 2654435761 % 2**32 or 1

    def roll(self):
        self.state = (self.state * 1103515245 + 12345) % 2**31
        return (self.state >> 8) / 2**23

    def between(self, least, most):
        return least + int(self.roll() * (most - least + 1))

    def pick(self, choices):
        return choices[int(self.roll() * len(choices))]


def hashed(x, y, seed):
    n = (x * 374761393 + y * 668265263 + seed * 974711) % 2**32
    n = (n ^ (n >> 13)) * 1274126177 % 2**32
    return (n ^ (n >> 16)) % 2**16 / 2**16


def cloud(x, y, size, seed):
    """Smooth hills of chance in 0..1, about `size` cells wide."""
    total = weight = 0
    for octave in (1, 2):
        u, v = x * octave / size, y * octave / size
        i, j = math.floor(u), math.floor(v)
        a, b = u - i, v - j
        a, b = a * a * (3 - 2 * a), b * b * (3 - 2 * b)
        low = hashed(i, j, seed) * (1 - a) + hashed(i + 1, j, seed) * a
        high = hashed(i, j + 1, seed) * (1 - a) + hashed(i + 1, j + 1, seed) * a
        total += (low * (1 - b) + high * b) / octave
        weight += 1 / octave
    return total / weight


class Land:
    def __init__(self, pixel_w, pixel_h, ground, seed):
        self.pixel_w, self.pixel_h, self.seed = pixel_w, pixel_h, seed
        self.w, self.h = -(-pixel_w // 30), -(-pixel_h // 30)
        self.ground = [[ground] * self.w for _ in range(self.h)]
        self.things = []                    # (kind, x, y, w, d)
        self.used = set()                   # cells that nothing more may be put on
        self.safe = set()
        self.dice = Dice(seed)

    # --- Areas are sets of cells.
    def box(self, x, y, w, h):
        return {(i, j) for j in range(max(0, y), min(self.h, y + h)) for i in range(max(0, x), min(self.w, x + w))}

    def disc(self, x, y, rx, ry=None, rough=0):
        """An ellipse, with a ragged edge where `rough` is above 0."""
        ry = ry or rx
        return {(i, j) for i, j in self.box(int(x - rx - 3), int(y - ry - 3), int(2 * rx + 7), int(2 * ry + 7))
                if math.hypot((i - x) / rx, (j - y) / ry) < 1 + rough * (cloud(i, j, 7, self.seed) - 0.5)}

    def way(self, points, width, bend=True):
        """A road or river along the points."""
        line = points
        if bend and len(points) > 2:        # smoothed through the points
            line = []
            ends = [points[0]] + list(points) + [points[-1]]
            for a, b, c, d in zip(ends, ends[1:], ends[2:], ends[3:]):
                for k in range(8):
                    t = k / 8
                    line.append(tuple(0.5 * (2 * b[n] + (c[n] - a[n]) * t + (2 * a[n] - 5 * b[n] + 4 * c[n] - d[n]) * t * t +
                                             (3 * b[n] - a[n] - 3 * c[n] + d[n]) * t ** 3) for n in (0, 1)))
            line.append(points[-1])
        cells = set()
        for (ax, ay), (bx, by) in zip(line, line[1:]):
            steps = max(1, int(2 * max(abs(bx - ax), abs(by - ay))))
            for k in range(steps + 1):
                x, y = ax + (bx - ax) * k / steps, ay + (by - ay) * k / steps
                r = width / 2
                cells |= {(i, j) for i, j in self.box(int(x - r), int(y - r), int(width) + 2, int(width) + 2) if math.hypot(i + 0.5 - x, j + 0.5 - y) <= r}
        return cells

    def wild(self, size, least, seed=0):
        """Where the hills of chance are higher than `least`."""
        return {(x, y) for y in range(self.h) for x in range(self.w) if cloud(x, y, size, self.seed + seed) > least}

    def fill(self, letter, area, over=None):
        for x, y in area:
            if over is None or self.ground[y][x] in over:
                self.ground[y][x] = letter

    def road(self, points, width):
        """A dirt road, with bridges where it meets water."""
        way = self.way(points, width)
        self.fill("d", way, "gmfnoa")
        self.fill("b", way, "w")

    def keep(self, area):
        """Keeps an area free of things."""
        self.used |= area

    # --- Things
    def put(self, kind, x, y, w=1, d=1, force=False):
        cells = self.box(x, y, w, d)
        if not force and (len(cells) < w * d or any(c in self.used or self.ground[c[1]][c[0]] in "wkcubsd" for c in cells)):
            return False
        self.things.append((kind, x, y, w, d))
        self.used |= cells
        return True

    def scatter(self, kinds, area, distance):
        """Trees and the like, about one on every distance x distance cells."""
        for y in range(0, self.h, distance):
            for x in range(0, self.w, distance):
                at = (x + self.dice.between(0, distance - 1), y + self.dice.between(0, distance - 1))
                if at in area:
                    self.put(self.dice.pick(kinds), *at)

    def houses(self, x, y, w, h, kinds=("house",)):
        """Rows of houses with lanes between them."""
        row = y
        while row + 4 <= y + h:
            at = x
            while at + 5 <= x + w:
                wide = min(self.dice.between(5, 8), x + w - at)
                if self.dice.roll() < 0.86:
                    self.put(self.dice.pick(kinds), at, row, wide, 3)
                else:
                    self.put(self.dice.pick(["willow", "peach", "pine"]), at + wide // 2, row + 1)
                at += wide + (1 if self.dice.roll() < 0.7 else 3)
            row += 6

    def roof(self, x, y):
        """The middle of the nearest house: somewhere to land on."""
        houses = [(i + w // 2, j + d // 2) for kind, i, j, w, d in self.things if kind == "house"]
        return min(houses, key=lambda at: (at[0] - x) ** 2 + (at[1] - y) ** 2)

    # --- What comes of it
    def zones(self):
        """The walk grid: 0 open, 1 blocked, 2 shade."""
        grid = [[1 if c in BLOCKED else 0 for c in row] for row in self.ground]
        for kind, x, y, w, d in self.things:
            up, out = RISE.get(kind, (0, 0))
            for i, j in self.box(x - out, y + d, w + 2 * out, up):
                if grid[j][i] == 0:
                    grid[j][i] = 2
        for kind, x, y, w, d in self.things:
            feet = self.box(x, y, w, d)
            if kind == "arch":              # one walks through between its posts
                feet = self.box(x, y, 1, d) | self.box(x + w - 1, y, 1, d)
            for i, j in feet:
                grid[j][i] = 1
        for x in range(self.w):
            grid[0][x] = grid[self.h - 1][x] = 1
        for y in range(self.h):
            grid[y][0] = grid[y][self.w - 1] = 1
        return grid


def reach(grid, start):
    """All cells that can be walked to."""
    seen, stack = {start}, [start]
    while stack:
        x, y = stack.pop()
        for at in ((x + 1, y), (x - 1, y), (x, y + 1), (x, y - 1)):
            if at not in seen and 0 <= at[1] < len(grid) and 0 <= at[0] < len(grid[0]) and grid[at[1]][at[0]] != 1:
                seen.add(at)
                stack.append(at)
    return seen


def runs(row, marks=None):
    """"....#" as "4.#"."""
    text, at = "", 0
    while at < len(row):
        end = at
        while end < len(row) and row[end] == row[at]:
            end += 1
        text += (str(end - at) if end - at > 1 else "") + (marks[row[at]] if marks else row[at])
        at = end
    return text
