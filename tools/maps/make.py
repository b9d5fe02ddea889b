#!/usr/bin/env python3
"""Makes the practice maps: tools/maps/make.py [map id...]

Writes for every map res/map/map/<id>.json (grids and placements) and for every picture res/map/mdata/<Image>.json (what
the stand-in picture shows), and the tables elemPos, npcPos and monPos from the placements. Monsters stand around the
hang-up points of their map. The same input always gives the same files.
"""
import json
import sys

import dungeons
import lands
from land import ROOT, Dice, reach, runs, table

PORTAL, IN_THE_WAY, JUMP = 1, 2, 7          # kinds of elements
WALK, SAFE = {0: ".", 1: "#", 2: ","}, {0: ".", 1: "+"}

MON, NPC, ELEM, POINT, CONF, BOSS = table("mon"), table("npc"), table("elem"), table("point"), table("mapConf"), table("boss")["boss"]


class Placing:
    """Finds free cells for what a map holds, near where it is wanted."""

    def __init__(self, plan, grid, islands):
        self.grid, self.islands, self.taken, self.count = grid, islands, set(), 0
        self.ground = reach(grid, plan.born[0])

    def near(self, x, y, ground=None):
        ground = ground or self.ground
        for r in range(12):
            ring = [(i, j) for j in range(y - r, y + r + 1) for i in range(x - r, x + r + 1) if max(abs(i - x), abs(j - y)) == r]
            for at in sorted(ring, key=lambda c: (abs(c[0] - x) + abs(c[1] - y), c)):
                if at not in self.taken and at in ground and self.grid[at[1]][at[0]] == 0:
                    self.taken.add(at)
                    return at
        raise SystemExit(f"no free cell near {x}, {y}")

    def entry(self, bid, x, y, direction=0, look=0):
        self.count += 1
        return {"aId": self.count, "bid": bid, "dir": direction, "resId": look, "x": x, "y": y}


def monsters(plan, place):
    """(monster id, cell): the guards of the hang-up points, the bosses, and whoever the map names itself."""
    dice = Dice(plan.id)
    found = []
    for point in CONF[str(plan.id)].get("hangupPoint", []):
        row = POINT[str(point)]
        bid = next(m["bid"] for m in MON.values() if m["name"] == row["name"])
        x, y = row["position"]
        found.append((bid, place.near(x, y)))
        for _ in range(9):
            found.append((bid, place.near(x + dice.between(-9, 9), y + dice.between(-7, 7))))
    bosses = [(int(bid), row["posX"], row["posY"]) for bid, row in BOSS.items() if row["mapBid"] == plan.id]
    return found + [(bid, place.near(x, y)) for bid, x, y in bosses + plan.monsters]


def map_file(plan):
    grid = plan.land.zones()
    # What can be reached neither on foot nor by jumping is no ground for anybody.
    open_cells = reach(grid, plan.born[0])
    for bid, x, y in plan.elements:
        if ELEM[str(bid)]["type"] == JUMP and grid[y][x] != 1:
            open_cells |= reach(grid, (x, y))
    grid = [[v if (x, y) in open_cells else 1 for x, v in enumerate(row)] for y, row in enumerate(grid)]

    place = Placing(plan, grid, open_cells)
    file = {"Image": plan.image, "name": plan.name, "type": plan.type, "pixelW": plan.land.pixel_w, "pixelH": plan.land.pixel_h}
    file["borns"] = [place.entry(1, *place.near(x, y)) for x, y in plan.born]
    file["relives"] = [place.entry(1, *place.near(x, y)) for x, y in plan.relives or plan.born[:1]]
    file["npcs"] = [place.entry(bid, *place.near(x, y), direction, NPC[str(bid)]["resId"]) for bid, x, y, direction in plan.npcs]
    file["elems"] = []
    for bid, x, y in plan.elements:
        row = ELEM[str(bid)]
        at = (x, y) if row["type"] in (JUMP, IN_THE_WAY) else place.near(x, y, None if row["type"] == PORTAL else place.islands)
        file["elems"].append(place.entry(bid, *at, 0, row["resId"]))
    file["mons"] = [place.entry(bid, *at, 4, MON[str(bid)]["resId"]) for bid, at in monsters(plan, place)]
    file["effects"] = [{"aId": 10000 + i, "resId": look, "x": x, "y": y} for i, (look, x, y) in enumerate(plan.effects)]
    file["grids"] = [runs(row, WALK) for row in grid]
    if plan.safe:
        file["safeGrids"] = [runs([int((x, y) in plan.safe) for x in range(plan.land.w)], SAFE) for y in range(plan.land.h)]
    return file


def picture_file(land):
    things = {}
    for kind, x, y, w, d in land.things:
        things.setdefault(kind, []).append([x, y] if w == d == 1 else [x, y, w, d])
    return {"pixelW": land.pixel_w, "pixelH": land.pixel_h, "ground": [runs(row) for row in land.ground], "things": things}


def write(path, file):
    """One line for every entry of a list, so that changes can be read."""
    parts = []
    for key, value in file.items():
        if isinstance(value, list) and value and not isinstance(value[0], int):
            value = "[\n    " + ",\n    ".join(json.dumps(v, ensure_ascii=False) for v in value) + "\n  ]"
        elif key == "things":
            value = "{\n    " + ",\n    ".join(f'"{kind}": {json.dumps(places, separators=(",", ":"))}' for kind, places in value.items()) + "\n  }"
        else:
            value = json.dumps(value, ensure_ascii=False)
        parts.append(f'  "{key}": {value}')
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text("{\n" + ",\n".join(parts) + "\n}\n")


def main():
    chosen = [int(a) for a in sys.argv[1:]]
    pictures = set()
    for plan in lands.plans() + dungeons.plans():
        if chosen and plan.id not in chosen:
            continue
        file = map_file(plan)
        write(ROOT / "map" / "map" / f"{plan.id}.json", file)
        if plan.image not in pictures:
            write(ROOT / "map" / "mdata" / f"{plan.image}.json", picture_file(plan.land))
            pictures.add(plan.image)
        print(plan.id, plan.name, plan.land.w, "x", plan.land.h, {k: len(v) for k, v in file.items() if k in ("npcs", "mons", "elems", "effects")})

    maps = {int(f.stem): json.loads(f.read_text()) for f in sorted((ROOT / "map" / "map").glob("*.json"))}
    for name, key in (("elemPos", "elems"), ("npcPos", "npcs"), ("monPos", "mons")):
        rows = {}
        for map_id, file in maps.items():
            for entry in file[key]:
                rows.setdefault(entry["bid"], {"pos": [map_id, entry["x"], entry["y"]]})
        text = ",\n".join(f'  "{bid}": {json.dumps(row)}' for bid, row in sorted(rows.items()))
        (ROOT / "config" / f"{name}.json").write_text("{\n" + text + "\n}\n")


main()
