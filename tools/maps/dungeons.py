"""The practice maps of the dungeons: small islands of ground, each with a look of its own. Who waits there is the server's
business: every run begins on an empty map."""
from land import Land
from lands import DUNGEON, Plan

PALACE_FLOORS = 5


def arena(id, name, image, ground, patches, around, things, landmark="arch", elements=()):
    """A round place in the middle, and three smaller ones around it that broad ways lead to."""
    land = Land(3000, 2100, around, id)
    middle, places = (50, 33), [(20, 26), (80, 24), (50, 54)]
    for at, rx, ry in [(middle, 19, 14), *((place, 13, 10) for place in places)]:
        land.fill(ground, land.disc(*at, rx, ry, 0.4))
    for place in places:
        land.fill(ground, land.way([middle, place], 11))
        land.keep(land.disc(*place, 8, 6) | land.way([middle, place], 7))
    for seed, letter in enumerate(patches):
        land.fill(letter, land.wild(9, 0.56, seed), ground)
    land.fill("p", land.disc(*middle, 6, 4), ground + patches)
    land.keep(land.disc(*middle, 13, 9))
    land.put(landmark, 42, 60, 17, 2, force=True)
    land.scatter(things, {(x, y) for y in range(land.h) for x in range(land.w)}, 5)
    return Plan(id, name, image, DUNGEON, land, born=[middle], elements=elements)


def plans():
    temples = [(20601, 30, 29), (20601, 70, 28), (20601, 50, 46)]          # where the shrine's towers are put up
    palace = arena(31000, "鸿蒙古殿1层", "hongmeng", "s", "i", "c", ["pillar", "lantern", "pillar"], "hall")
    return [
        arena(30100, "东海魔渊", "moyuan", "a", "o", "w", ["rock", "dead", "bones"]),
        arena(30200, "盘丝洞", "pansidong", "e", "no", "k", ["dead", "tomb", "bones", "rock"]),
        arena(30300, "凌霄宝殿", "lingxiao", "j", "i", "c", ["pillar", "lantern"], "hall", temples),
        arena(30400, "降妖秘境", "mijing", "o", "gm", "k", ["maple", "pine", "rock"]),
        arena(30600, "试炼之地", "shilian", "n", "e", "k", ["pillar", "rock", "rock"]),
        arena(30650, "经书幻境", "jingshu", "m", "jf", "w", ["bamboo", "lantern", "peach"], "hall"),
        arena(30800, "荒山野寨", "yezhai", "g", "mf", "k", ["pine", "willow", "rock"]),
        arena(30900, "符文宝塔", "fuwenta", "s", "i", "c", ["pillar", "lantern", "pillar"], "hall"),
        arena(30950, "大雷音寺", "daleiyin", "i", "j", "c", ["lantern", "pine", "pillar"], "hall"),
        palace, *(Plan(31000 + 10 * floor, f"鸿蒙古殿{floor + 1}层", palace.image, DUNGEON, palace.land, born=palace.born) for floor in range(1, PALACE_FLOORS)),
    ]
