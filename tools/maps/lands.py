"""The practice maps themselves."""
from dataclasses import dataclass, field

from land import Land, table

DUNGEON, GUILD, LEAGUE, DUEL, ICE_FIRE, WEDDING, DEFENCE, TRIAL, HANG_UP, WORLD_BOSS, GUILD_BOSS, BOSS, FESTIVAL, PEAK, WORSHIP, REALMS, ISLAND, GUILD_WAR = 2, 3, 4, 6, 9, 11, 13, 15, 19, 20, 21, 23, 24, 25, 26, 27, 28, 29         # kinds of map


@dataclass
class Plan:
    id: int
    name: str
    image: str
    type: int
    land: Land
    born: list                              # cells
    relives: list = field(default_factory=list)
    npcs: list = field(default_factory=list)         # (npc, x, y, direction)
    elements: list = field(default_factory=list)     # (element, x, y)
    monsters: list = field(default_factory=list)     # (monster, x, y), beside those of the hang-up points
    effects: list = field(default_factory=list)      # (frame set, x, y)
    safe: set = field(default_factory=set)


def wild_edge(land, letter="k", depth=5):
    """The country ends in a ragged border."""
    from land import cloud
    land.fill(letter, {(x, y) for y in range(land.h) for x in range(land.w)
                       if min(x, y, land.w - 1 - x, land.h - 1 - y) < depth * (0.4 + 1.2 * cloud(x, y, 9, land.seed + 5))})


def changan():
    """A walled city of wards on a river, hills and fields around it."""
    land = Land(9500, 6702, "g", 10401)
    land.fill("m", land.wild(14, 0.56))
    wild_edge(land)
    land.fill("k", {c for c in land.wild(26, 0.52, 3) if c[1] > 206} | land.disc(292, 196, 30, 26, 0.7) | land.disc(14, 206, 30, 24, 0.7))
    land.fill("f", (land.disc(36, 150, 24, 14) | land.disc(30, 62, 20, 13) | land.disc(160, 44, 20, 8)) - land.wild(9, 0.62, 8))

    # The river comes from the northern hills, runs through the city as a canal and turns east.
    canal = land.box(88, 52, 8, 156)
    river = land.way([(92, 224), (91, 212), (92, 200)], 9) | land.way([(92, 60), (95, 42), (118, 28), (150, 24), (192, 27), (224, 20), (252, 0)], 9)
    river |= land.way([(316, 104), (288, 100), (262, 82), (244, 62), (236, 38), (226, 20)], 8)
    walls = land.box(66, 58, 124, 142) - land.box(69, 61, 118, 136)
    moat = land.box(61, 53, 134, 152) - land.box(64, 56, 128, 146)
    land.fill("w", river | canal | moat)

    # Roads outside; streets inside. What crosses water is a bridge.
    for road, width in (([(12, 124), (40, 128), (61, 124)], 4), ([(194, 124), (226, 132), (262, 152), (302, 148)], 4), ([(127, 53), (126, 36), (134, 16), (130, 8)], 4),
                        ([(36, 128), (38, 110), (34, 76)], 3), ([(226, 132), (234, 108), (244, 84), (258, 62), (256, 44)], 3), ([(130, 14), (170, 16), (204, 10)], 3)):
        land.road(road, width)
    land.fill("e", land.box(69, 61, 118, 136) - canal)
    streets = land.box(61, 121, 134, 7) | land.box(124, 53, 7, 113)
    for x in (85, 96, 150, 168):
        streets |= land.box(x, 61, 3, 136)
    for y in (82, 102, 146, 164):
        streets |= land.box(69, y, 118, 3)
    land.fill("s", streets, "egm")
    land.fill("p", land.box(61, 122, 134, 5) | land.box(125, 53, 5, 113), "s")
    for y, h in ((121, 7), (82, 3), (146, 3), (178, 3)):
        land.fill("b", land.box(87, y, 10, h), "w")
    land.fill("b", land.box(61, 121, 134, 7) - land.box(64, 56, 128, 146) | land.box(124, 53, 7, 3), "w")
    land.keep(streets)

    # The wall with its gates and towers.
    gates = land.box(60, 121, 12, 7) | land.box(184, 121, 12, 7) | land.box(124, 52, 7, 12)
    land.keep(gates)
    for y in (58, 197):
        for x0, x1 in ((66, 88), (96, 124 if y == 58 else 190)) + (((131, 190),) if y == 58 else ()):
            land.put("wall", x0, y, x1 - x0, 3, force=True)
        land.put("watergate", 88, y, 8, 3, force=True)
    for x in (66, 187):
        land.put("wall", x, 61, 3, 60, force=True)
        land.put("wall", x, 128, 3, 69, force=True)
    for x, y in ((64, 57), (186, 57), (64, 196), (186, 196), (119, 57), (131, 57), (65, 116), (65, 128), (186, 116), (186, 128)):
        land.put("tower", x, y, 5, 4, force=True)

    # The palace in the north.
    palace = land.box(103, 168, 48, 28)
    land.fill("p", palace)
    for x, y, w, d in ((103, 168, 21, 2), (131, 168, 20, 2), (103, 170, 2, 26), (149, 170, 2, 26)):
        land.put("wall", x, y, w, d, force=True)
    land.put("hall", 115, 187, 25, 6, force=True)
    land.put("hall", 107, 178, 9, 4, force=True)
    land.put("hall", 138, 178, 9, 4, force=True)
    for y in (172, 176, 180):
        land.put("lion", 122, y, force=True), land.put("lion", 132, y, force=True)
    land.keep(palace)

    # The market square, where nobody fights.
    square = land.box(133, 105, 35, 41)
    land.fill("p", square)
    safe = land.box(131, 103, 39, 45)
    for x in (136, 142, 158, 163):
        for y in (108, 113, 133, 138):
            land.put("stall", x, y, 4, 2, force=True)
    land.put("arch", 146, 106, 9, 1, force=True)
    land.put("lantern", 144, 119, force=True), land.put("lantern", 155, 119, force=True)
    land.put("lantern", 144, 130, force=True), land.put("lantern", 155, 130, force=True)
    for x, y in ((134, 106), (166, 106), (134, 144), (166, 144), (150, 142), (139, 144), (161, 144)):
        land.put("willow", x, y, force=True)
    land.keep(safe)

    # A lake with an island that no bridge leads to.
    lake = land.disc(112, 72, 10, 8)
    land.fill("w", lake)
    land.fill("g", land.disc(112, 71, 5, 4))
    land.put("pagoda", 113, 72, 4, 3, force=True)
    land.put("peach", 109, 73, force=True)
    land.keep(land.disc(112, 72, 12, 10))
    # The temple of the tall pagoda, and gardens.
    land.fill("g", land.box(172, 66, 14, 14) | land.box(72, 150, 12, 13) | land.box(172, 150, 14, 13))
    land.put("pagoda", 177, 70, 4, 3, force=True)
    land.scatter(["peach", "willow", "pine"], land.box(172, 66, 14, 14) | land.box(72, 150, 12, 13) | land.box(172, 150, 14, 13), 3)

    for x, w in ((71, 13), (99, 24), (132, 17), (153, 14), (171, 15)):
        for y, h in ((63, 18), (85, 16), (105, 15), (130, 15), (149, 14), (167, 29)):
            land.houses(x, y, w, h)

    # Villages, woods and rocks outside.
    outside = {(x, y) for y in range(land.h) for x in range(land.w)} - land.box(58, 50, 140, 160)
    clear = land.disc(200, 147, 11) | land.disc(40, 96, 11) | land.disc(232, 84, 9) | land.disc(256, 44, 10) | land.disc(272, 122, 10)
    for x, y in ((22, 134), (44, 138), (16, 112), (150, 50), (164, 52), (214, 142), (250, 158)):
        land.put("house", x, y, 6, 3), land.put("house", x + 8, y + 2, 5, 3)
    land.scatter(["willow"], outside & land.way([(95, 42), (118, 28), (150, 24), (192, 27)], 15), 5)
    woods = (outside & land.wild(20, 0.54, 6)) - clear
    land.scatter(["pine", "pine", "maple"], woods, 5)
    land.scatter(["peach", "willow", "pine", "rock"], outside - woods - clear, 13)
    for x, y, w, d in ((262, 178, 12, 5), (278, 168, 14, 6), (240, 196, 16, 6), (214, 208, 14, 5), (170, 212, 16, 5), (128, 213, 14, 5), (44, 206, 14, 5), (20, 188, 12, 5), (296, 182, 12, 6)):
        land.put("peak", x, y, w, d, force=True)

    return Plan(
        10401, "长安城", "changancheng", HANG_UP, land, born=[(149, 125)], safe=safe,
        npcs=[(10151, 156, 139, 4), (10152, 127, 184, 2), (10154, 121, 165, 0), (10155, 134, 165, 4), (10153, 140, 128, 0), (10156, 143, 136, 0), (10157, 160, 117, 4),
              (10020, 146, 118, 0), (10158, 162, 128, 4), (10159, 153, 117, 4), (10160, 174, 83, 0), (10001, 127, 134, 0), (10161, 98, 110, 0), (10162, 42, 134, 0)],
        elements=[(10005, 14, 124), (10006, 300, 148), (10024, 130, 10), (20401, 86, 90), (20402, *land.roof(104, 87)), (20403, 112, 69), (20040, 165, 130),
                  (20036, 110, 70), (20036, 114, 68), (20036, 109, 69), (20036, 176, 75), (20036, 78, 156), (20036, 179, 157), (20651, 212, 128)],
        effects=[(8701, 24, 138), (8701, 46, 142), (8702, 146, 125), (8702, 153, 125), (8703, 112, 70)])


def country_side():
    """The same country as the city's, when bosses roam it."""
    city = changan()
    return Plan(10402, "长安郊野", city.image, BOSS, city.land, born=[(130, 14)], elements=[(10025, 130, 10)])


def south_gate():
    """Islands of jade in a sea of clouds, before the gate of heaven. New players begin here."""
    land = Land(7000, 7000, "c", 99901)
    isles = [(52, 196, 26, 17), (84, 166, 22, 15), (112, 152, 28, 18), (152, 118, 26, 19), (178, 72, 27, 18), (206, 32, 18, 14), (118, 204, 22, 13), (172, 196, 25, 17),
             (206, 150, 17, 15), (98, 92, 25, 18), (48, 112, 20, 18), (60, 48, 26, 18), (128, 44, 18, 13)]
    for x, y, rx, ry in isles:
        land.fill("j", land.disc(x, y, rx, ry, 0.35))
        land.fill("g", land.disc(x, y, rx - 5, ry - 5, 0.8) & land.wild(9, 0.5, 2), "j")
    for (a, b) in ((0, 1), (1, 2), (2, 3), (3, 4), (4, 5), (0, 6), (6, 7), (2, 9), (9, 10), (9, 12), (12, 4)):
        bridge = land.way([isles[a][:2], isles[b][:2]], 5)
        land.fill("b", bridge, "c")
        land.fill("i", bridge, "jg")
        land.keep(bridge)

    # The gate itself, and the way that leads through it.
    land.fill("p", land.box(38, 184, 30, 26) | land.box(48, 180, 8, 16))
    land.keep(land.box(38, 180, 30, 30))
    land.put("arch", 42, 203, 21, 2, force=True)
    for x in (40, 46, 58, 64):
        land.put("pillar", x, 190, force=True), land.put("pillar", x, 197, force=True)
    land.put("hall", 44, 208, 17, 4, force=True)
    land.put("hall", 106, 206, 15, 4, force=True)
    land.put("pagoda", 204, 152, 4, 3, force=True)
    land.put("hall", 54, 50, 13, 4, force=True)
    land.put("pagoda", 172, 204, 4, 3, force=True)
    for x, y in ((79, 169), (105, 157), (148, 118), (176, 70), (206, 30)):
        land.keep(land.disc(x, y, 6))
    garden = land.disc(112, 152, 26, 16) | land.disc(172, 196, 22, 14) | land.disc(48, 112, 18, 16)
    land.scatter(["peach"], garden, 4)
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.scatter(["pine", "pillar", "pine", "lantern"], every - garden, 9)
    safe = land.box(36, 180, 36, 34)
    return Plan(
        99901, "南天门", "nantianmen", HANG_UP, land, born=[(52, 192)], safe=safe,
        npcs=[(10002, 56, 188, 4), (10003, 44, 200, 0), (10004, 79, 172, 0), (10005, 88, 172, 4), (10006, 118, 162, 4), (10007, 100, 150, 0)],
        elements=[(10000, 212, 24), (20020, 108, 146), (20020, 118, 156), (20020, 126, 150), (20020, 98, 160), (20021, 160, 112), (20021, 142, 126), (20021, 152, 104),
                  (20022, 118, 200), (20023, 206, 158), (20023, 60, 44), (20024, 150, 112), (20024, 94, 96), (20024, 170, 190), (20025, 184, 76), (20025, 168, 66),
                  (20101, 170, 124), (20102, 182, 132), (20103, 190, 142), (20104, 200, 148), (20105, 88, 78), (20106, 78, 66), (20107, 70, 56),
                  (20110, 186, 137), (20111, 182, 132)],
        effects=[(8703, 52, 178), (8703, 96, 132), (8703, 160, 92), (8703, 198, 110), (8702, 46, 192), (8702, 58, 192)])


def gao_village():
    """A village in the fields, a stream and wooded hills."""
    land = Land(6200, 5400, "g", 99902)
    land.fill("m", land.wild(12, 0.55))
    wild_edge(land)
    land.fill("w", land.way([(0, 118), (36, 112), (72, 118), (88, 100), (92, 76), (120, 64), (150, 76), (207, 70)], 6))
    for road in ([(18, 166), (40, 142), (66, 126), (74, 96), (62, 58), (100, 50), (136, 30), (176, 40), (196, 22)],
                 [(74, 96), (50, 92), (34, 96)], [(74, 96), (104, 96), (136, 124), (150, 132), (176, 104)], [(66, 126), (60, 136)], [(112, 150), (136, 124)], [(176, 52), (176, 40)]):
        land.road(road, 3)
    village = land.box(98, 84, 44, 34)
    land.fill("e", land.disc(120, 100, 24, 18, 0.3), "gm")
    land.keep({(x, y) for x, y in village if land.ground[y][x] in "db"} | land.disc(120, 101, 6, 5))
    land.put("hall", 114, 108, 12, 4)
    land.put("well", 121, 101, force=True)
    for y in (84, 91, 98, 105):
        land.houses(99, y, 14, 4), land.houses(128, y, 14, 4)
    land.fill("f", (land.disc(146, 98, 16, 14) | land.disc(60, 74, 22, 12) | land.disc(120, 74, 16, 7)) - land.wild(8, 0.66, 4), "gm")
    points = ((62, 58), (34, 96), (60, 136), (112, 150), (150, 132), (178, 104), (176, 52), (136, 30))
    land.keep({c for x, y in points for c in land.disc(x, y, 7)})
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.scatter(["bamboo"], land.disc(56, 136, 24, 18, 0.6), 2)
    land.scatter(["pine", "maple", "pine"], every & land.wild(18, 0.55, 6), 4)
    land.scatter(["willow", "peach", "rock"], every, 11)
    for x, y, w, d in ((20, 170, 14, 5), (60, 168, 16, 6), (120, 170, 14, 5), (170, 160, 18, 7), (190, 140, 12, 5)):
        land.put("peak", x, y, w, d, force=True)
    return Plan(
        99902, "高家庄", "gaojiazhuang", HANG_UP, land, born=[(26, 156)], relives=[(120, 96)], safe=land.box(98, 84, 44, 34),
        npcs=[(10021, 118, 105, 0), (10022, 124, 105, 4), (10023, 140, 94, 4), (10024, 70, 110, 0), (10025, 30, 150, 0)],
        elements=[(10001, 18, 164), (10002, 194, 22), (20201, 96, 70), (20202, 102, 69), (20203, 108, 76), (20026, 146, 92), (20026, 150, 100), (20026, 140, 104), (20026, 58, 74),
                  (20027, 54, 130), (20027, 48, 138), (20027, 62, 144), (20028, 100, 140), (20028, 160, 120), (20028, 150, 40), (20029, 122, 88), (20030, 110, 92), (20030, 80, 54), (20031, 130, 156), (20031, 180, 80)],
        effects=[(8701, 104, 90), (8701, 132, 104), (8701, 118, 113)])


def five_peaks():
    """The mountain of five peaks that holds the Monkey King, and the gorges around it."""
    land = Land(6500, 6000, "g", 99903)
    land.fill("n", land.wild(15, 0.5, 1))
    wild_edge(land, depth=7)
    land.fill("k", land.wild(17, 0.6, 2))
    roads = ([(14, 30), (44, 60), (92, 40), (150, 44), (186, 96), (158, 164), (196, 180)], [(44, 60), (52, 104), (84, 128), (104, 112)], [(186, 96), (140, 92), (104, 104)], [(158, 164), (110, 162), (84, 128)])
    for road in roads:
        land.fill("n", land.way(road, 16), "k")
        land.road(road, 4)
    points = ((44, 60), (92, 40), (150, 44), (186, 96), (158, 164))
    for x, y in points:
        land.fill("n", land.disc(x, y, 11, 9, 0.4), "kg"), land.keep(land.disc(x, y, 8))
    # The five fingers, and the prisoner's clearing at their foot.
    land.fill("g", land.disc(104, 106, 26, 14, 0.2))
    for x, w, d in ((76, 12, 9), (89, 11, 11), (101, 12, 13), (114, 11, 11), (126, 11, 8)):
        land.put("peak", x, 112, w, d, force=True)
    land.keep(land.disc(104, 104, 12, 7))
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.fill("w", land.way([(0, 88), (22, 84), (30, 60), (28, 30), (40, 0)], 5), "kgn")
    land.road([(14, 30), (44, 60)], 4)
    land.scatter(["pine", "rock", "pine"], every & land.wild(14, 0.5, 6), 4)
    land.scatter(["rock", "dead", "pine"], every, 10)
    for x, y, w, d in ((60, 170, 16, 6), (20, 140, 14, 6), (122, 66, 14, 5), (60, 82, 10, 4), (178, 140, 12, 5), (120, 182, 16, 6), (196, 60, 12, 5)):
        land.put("peak", x, y, w, d)
    return Plan(
        99903, "五行山", "wuxingshan", HANG_UP, land, born=[(20, 36)],
        npcs=[(10041, 104, 108, 2), (10042, 96, 102, 0), (10043, 114, 102, 4)],
        elements=[(10003, 196, 178), (10004, 13, 30), (20301, 52, 104), (20302, 44, 122), (20032, 60, 52), (20032, 140, 50), (20032, 180, 104), (20032, 150, 158), (20033, 98, 106), (20033, 110, 106), (20034, 104, 104), (20035, 120, 42), (20035, 186, 76)],
        effects=[(8704, 104, 109)])


def white_tiger_ridge():
    """A ridge of bones, dead trees and graves."""
    land = Land(7500, 5400, "a", 10501)
    land.fill("n", land.wild(13, 0.54, 1))
    land.fill("o", land.wild(16, 0.6, 2))
    wild_edge(land, depth=7)
    land.fill("k", land.wild(19, 0.62, 3))
    roads = ([(14, 120), (46, 52), (96, 40), (150, 52), (204, 60), (208, 120), (150, 128), (92, 140), (60, 120), (14, 120)], [(96, 40), (104, 14)], [(204, 60), (236, 40)], [(208, 120), (230, 160)], [(150, 52), (136, 92), (150, 128)])
    for road in roads:
        land.fill("a", land.way(road, 15), "k")
        land.road(road, 4)
    for x, y in ((46, 52), (96, 40), (150, 52), (204, 60), (208, 120), (150, 128), (92, 140)):
        land.fill("a", land.disc(x, y, 12, 9, 0.4), "kg"), land.keep(land.disc(x, y, 8))
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.scatter(["tomb", "dead", "tomb", "bones"], every & land.wild(12, 0.52, 5), 4)
    land.scatter(["dead", "rock", "bones", "maple"], every, 8)
    for x, y, w, d in ((60, 80, 18, 7), (110, 92, 14, 6), (172, 90, 16, 7), (30, 160, 16, 6), (120, 164, 18, 6), (180, 158, 16, 6), (226, 90, 14, 6), (60, 14, 16, 5), (160, 14, 18, 6)):
        land.put("peak", x, y, w, d)
    return Plan(
        10501, "白虎岭", "baihuling", HANG_UP, land, born=[(22, 112)],
        npcs=[(10181, 28, 116, 4), (10182, 60, 116, 0)],
        elements=[(10007, 13, 120), (10008, 236, 38), (10020, 104, 12), (10026, 230, 162), (20037, 52, 60), (20037, 140, 46), (20037, 196, 70), (20037, 140, 120), (20037, 100, 148)],
        effects=[(8704, 150, 60), (8704, 92, 146)])


def bone_cave():
    ridge = white_tiger_ridge()
    return Plan(10502, "白骨洞", ridge.image, BOSS, ridge.land, born=[(222, 150)], elements=[(10027, 230, 162)], monsters=[(40011, 150, 92)])


def beast_paradise():
    """A dungeon: a clearing by a lake where the beasts of the immortals live."""
    land = Land(4200, 2800, "g", 30550)
    land.fill("m", land.wild(10, 0.5))
    wild_edge(land, depth=6)
    land.fill("w", land.disc(104, 58, 20, 13, 0.5) | land.way([(104, 58), (116, 78), (120, 94)], 5))
    land.fill("p", land.disc(72, 47, 9, 6))
    land.keep(land.disc(72, 47, 13, 9) | land.disc(36, 30, 8) | land.disc(40, 68, 8) | land.disc(108, 28, 8))
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.scatter(["peach", "willow", "bamboo", "pine"], every & land.wild(12, 0.5, 4), 4)
    land.scatter(["rock", "lantern", "peach"], every, 12)
    for x, y, w, d in ((14, 82, 14, 5), (56, 84, 16, 5), (122, 40, 10, 5)):
        land.put("peak", x, y, w, d, force=True)
    beasts = [(30501, 36 + i % 3 * 3, 28 + i // 3 * 3) for i in range(8)] + [(30502, 38 + i % 3 * 3, 66 + i // 3 * 3) for i in range(8)] + [(30503, 108, 28)]
    return Plan(30550, "万兽仙境", "shouhu", DUNGEON, land, born=[(72, 47)], npcs=[(10191, 78, 50, 4)], elements=[(20038, 60, 70), (20038, 90, 34), (20038, 30, 46)], monsters=beasts, effects=[(8703, 104, 58)])


def wilds(id, name, ground, patches, things, doors, places, plants=(), landmark="hall", size=(5400, 4200), middle=None, image=None):
    """Open country: ways lead from the portals to a cross-road in the middle, and on to the places where the beasts live."""
    land = Land(*size, ground, id)
    for seed, letter in enumerate(patches):
        land.fill(letter, land.wild(14, 0.56, seed))
    wild_edge(land, depth=6)
    middle = middle or (88 + id % 7, 66 + id % 9)
    for x, y in places + [at for _, at in doors]:
        way = [middle, ((middle[0] + x) / 2 + 5, (middle[1] + y) / 2 - 5), (x, y)]
        land.fill(ground, land.way(way, 12), "kw")
        land.fill("d", land.way(way, 3), ground + patches)
        land.fill(ground, land.disc(x, y, 11, 8, 0.4), "kw"), land.keep(land.disc(x, y, 8))
    sight = land.box(middle[0] - 10, middle[1] + 10, 21, 9)
    land.fill("p", sight)
    land.put(landmark, middle[0] - 8, middle[1] + 14, 17, 3, force=True)
    land.keep(land.disc(*middle, 9) | sight)
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.scatter(things, every & land.wild(13, 0.52, 5), 4)
    land.scatter(things, every, 10)
    for x, y, w, d in ((24, 66, 14, 5), (66, 112, 14, 6), (118, 68, 12, 5), (70, 24, 14, 5)):
        land.put("peak", x, y, w, d)
    beside = [(plant, middle[0] - 24 + 7 * i, middle[1] + 6 * (-1) ** i) for i, plant in enumerate(plants)]
    return Plan(id, name, image or f"ditu{id}", HANG_UP, land, born=[middle], elements=[(door, *at) for door, at in doors] + beside)


def lair(country, id, name, door):
    """The same country, where bosses roam it. Its portal stands where that to it does."""
    _, x, y = next(element for element in country.elements if element[0] == door - 1)
    return Plan(id, name, country.image, BOSS, country.land, born=[(x, y)], elements=[(door, x, y)])


def water_curtain_cave():
    """Halls of stone in the dark behind the waterfall: the way in crosses the stream, and pools lie in the halls."""
    land = Land(5400, 4200, "u", 10902)
    door, lord, middle = (96, 12), (45, 100), (92, 66)
    halls = [(96, 18, 17, 12), (*middle, 32, 21), (*lord, 26, 19), (140, 102, 25, 17), (34, 44, 20, 15), (148, 44, 19, 14)]
    ways = [[middle, ((middle[0] + x) / 2 + 5, (middle[1] + y) / 2 - 5), (x, y)] for x, y, _, _ in halls]
    for letter, wall in (("k", 5), ("a", 0)):
        for (x, y, rx, ry), way in zip(halls, ways):
            land.fill(letter, land.disc(x, y, rx + wall, ry + wall, 0.5) | land.way(way, 12 + 2 * wall))
    land.fill("e", land.wild(12, 0.58, 1), "a")
    stream = land.way([(58, 30), (76, 36), (96, 37), (118, 35), (136, 28)], 8)
    land.fill("w", stream | land.disc(92, 84, 17, 7, 0.5) | land.disc(160, 100, 9, 6, 0.5) | land.disc(24, 50, 8, 6, 0.5))
    land.fill("b", land.box(93, 26, 6, 24), "w")
    for x, y, rx, ry in halls:
        land.keep(land.disc(x, y, rx * 0.6, ry * 0.6))
    land.put("arch", lord[0] - 4, lord[1] + 12, 8, 2, force=True)
    every = {(x, y) for y in range(land.h) for x in range(land.w)}
    land.scatter(["rock", "rock", "lantern"], every, 6)
    return Plan(10902, "水帘洞", "shuiliandong", BOSS, land, born=[door], elements=[(10035, *door)])


def ice_and_fire():
    """A frozen field where the fighters meet, and the camp before it where they wait."""
    field = Land(3345, 2005, "i", 41100)
    field.fill("n", field.wild(12, 0.58))
    wild_edge(field, depth=4)
    places, middle = [(55, 8), (89, 32), (68, 56), (15, 37), (11, 51), (47, 41)], (55, 32)
    for x, y in [(17, 14), *places]:
        field.fill("i", field.way([middle, (x, y)], 9, bend=False) | field.disc(x, y, 8, 6), "kn")
        field.keep(field.way([middle, (x, y)], 5, bend=False) | field.disc(x, y, 6, 5))
    field.scatter(["rock", "dead", "pillar"], {(x, y) for y in range(field.h) for x in range(field.w)}, 8)
    beasts = [(bid, x + dx, y + dy) for x, y in places for bid, dx, dy in ((30401, -3, 1), (30404, 3, 2), (30405, 0, -3))]

    camp = Land(2400, 1800, "i", 41000)
    wild_edge(camp, depth=6)
    camp.fill("p", camp.disc(40, 30, 14, 9))
    camp.keep(camp.disc(40, 30, 18, 12))
    camp.put("arch", 36, 44, 8, 2, force=True)
    camp.scatter(["rock", "pine", "dead"], {(x, y) for y in range(camp.h) for x in range(camp.w)}, 7)
    return [
        Plan(41000, "玄冰营地", "xuanbingying", ICE_FIRE, camp, born=[(40, 30)], safe=camp.box(0, 0, camp.w, camp.h)),
        Plan(41100, "玄冰战场", "xuanbing", ICE_FIRE, field, born=[(17, 14)], monsters=beasts),
    ]


def arenas():
    """Where two players fight in the peak arena, a gallery beside them; the wider field of the peak duel; and the pillars among which
    heroes are tried."""
    middle, camps = (23, 16), [(11, 16), (35, 16)]
    ring = Land(1680, 990, "c", 41400)
    ring.fill("i", ring.disc(*middle, 20, 14, 0.15) | ring.disc(46, 18, 8, 8, 0.3))
    ring.fill("j", ring.disc(*middle, 15, 9, 0.1))
    ring.fill("p", ring.disc(*middle, 4, 3))
    ring.keep(ring.disc(*middle, 16, 10))
    ring.put("hall", 42, 19, 12, 3, force=True)
    for x, y in [(9, 23), (15, 26), (31, 26), (37, 23), (9, 9), (15, 6), (31, 6), (37, 9)]:
        ring.put("pillar", x, y, force=True)
        ring.put("lantern", x + (2 if x < 23 else -2), y, force=True)

    field = Land(3240, 2040, "c", 41600)
    field.fill("i", field.disc(54, 34, 40, 26, 0.25))
    field.fill("j", field.disc(54, 34, 30, 18, 0.15))
    field.fill("p", field.disc(54, 34, 7, 5) | field.disc(34, 34, 5, 4) | field.disc(74, 34, 5, 4))
    field.keep(field.disc(54, 34, 28, 17))
    for x, y in [(24, 18), (36, 12), (54, 10), (72, 12), (84, 18), (24, 50), (36, 56), (54, 58), (72, 56), (84, 50)]:
        field.put("pillar", x, y, force=True)
        field.put("lantern", x + (2 if x < 54 else -2), y, force=True)

    trial = Land(2100, 1500, "e", 41900)
    wild_edge(trial, depth=5)
    trial.fill("i", trial.disc(35, 25, 22, 16, 0.3))
    trial.fill("p", trial.disc(35, 25, 6, 4))
    trial.keep(trial.disc(35, 25, 19, 13))
    trial.scatter(["pillar", "rock", "pillar"], {(x, y) for y in range(trial.h) for x in range(trial.w)}, 5)
    beasts = [(bid, 35 + dx, 25 + dy) for bid, dx, dy in ((30401, -13, 0), (30404, 13, 0), (30405, 0, -9), (30401, 0, 9))]
    return [
        Plan(41400, "巅峰竞技场", "dianfeng", PEAK, ring, born=camps),
        Plan(41600, "巅峰对决", "duijue", DUEL, field, born=[(34, 34), (74, 34)]),
        Plan(41900, "英雄试炼", "yingxiong", TRIAL, trial, born=[(35, 25)], monsters=beasts),
    ]


def guild_fields():
    """Where two guilds meet in the league, each with its camp, and where one of them holds its towers against the beasts."""
    war, rules = table("guildWar")["conf"], table("guildProtect")["value"]
    field = Land(4620, 3930, "m", 41200)
    field.fill("g", field.wild(14, 0.55))
    field.fill("e", field.wild(10, 0.62, 1))
    wild_edge(field, depth=6)
    x, y, reach = war["multi_point_area"]
    camps, corners = [tuple(war["mode_1_xy"]), tuple(war["mode_2_xy"])], [(36, 96), (114, 34)]
    for place in camps + corners:
        way = field.way([(x, y), place], 11)
        field.fill("m", way | field.disc(*place, 12, 10, 0.3), "kge")
        field.keep(field.way([(x, y), place], 7) | field.disc(*place, 9, 8))
    for camp in camps:
        field.fill("s", field.disc(*camp, 7, 6))
        field.put("arch", camp[0] - 4, camp[1] + 7, 8, 2, force=True)
    field.fill("p", field.disc(x, y, reach, reach))
    field.keep(field.disc(x, y, reach + 6, reach + 5))
    field.scatter(["pine", "rock", "maple", "bamboo"], {(i, j) for j in range(field.h) for i in range(field.w)}, 6)
    stones = [(20622, i + dx, j + dy) for i, j in corners for dx, dy in ((-5, 0), (0, 4), (5, 0), (0, -4))]

    towers, gate = [tuple(at) for at in rules["tower_born_xy"]], tuple(rules["invade_xy"])
    altar = Land(3000, 2100, "g", 30700)
    altar.fill("m", altar.wild(11, 0.55))
    wild_edge(altar, depth=6)
    altar.fill("g", altar.disc(*gate, 10, 8, 0.3) | altar.disc(56, 35, 24, 17, 0.3) | altar.way([gate, (56, 35)], 12), "k")
    altar.fill("s", altar.way([gate, (42, 28), (56, 35)], 5))
    altar.keep(altar.disc(*gate, 8, 6) | altar.disc(56, 35, 18, 12) | altar.way([gate, (56, 35)], 9))
    for tower in towers:
        altar.fill("p", altar.disc(*tower, 3, 2))
    altar.put("hall", 62, 50, 15, 3, force=True)
    altar.scatter(["pine", "peach", "lantern", "rock"], {(i, j) for j in range(altar.h) for i in range(altar.w)}, 6)
    return [
        Plan(41200, "帮派联赛", "liansai", LEAGUE, field, born=camps, elements=[(20621, x, y), *stones]),
        Plan(30700, "帮派守卫", "shouwei", DEFENCE, altar, born=[(56, 35)]),
    ]


def guild_war():
    """Where guilds of two servers fight for five crystals, each with a camp in a corner."""
    rules = table("KfGuildWar")["conf"]
    red, blue = tuple(rules["faction_red_xy"]), tuple(rules["faction_blue_xy"])
    crystals = [tuple(row) for row in rules["crystal_location"]]
    middle, *others = [(x, y) for _, x, y in crystals]
    field = Land(7000, 6000, "m", 41220)
    field.fill("g", field.wild(14, 0.55))
    field.fill("e", field.wild(11, 0.62, 1))
    wild_edge(field, depth=7)
    ways = [[middle, place] for place in others] + [[others[1], red], [others[0], blue], [others[1], others[2], others[0]], [others[1], others[3], others[0]]]
    for way in ways:
        field.fill("m", field.way(way, 13), "kge")
        field.keep(field.way(way, 9))
    for x, y in (red, blue):
        field.fill("m", field.disc(x, y, 16, 14, 0.2), "kge")
        field.fill("s", field.disc(x, y, 11, 9))
        field.keep(field.disc(x, y, 13, 12))
        field.put("arch", x - 4, y + 13, 8, 2, force=True)
    for x, y in (middle, *others):
        field.fill("m", field.disc(x, y, 14, 12, 0.3), "kge")
        field.fill("p", field.disc(x, y, 6, 5))
        field.keep(field.disc(x, y, 12, 10))
    field.scatter(["pine", "rock", "maple", "dead"], {(i, j) for j in range(field.h) for i in range(field.w)}, 6)
    return Plan(41220, "跨服帮派战", "kuafubangzhan", GUILD_WAR, field, born=[(blue[0] + 1, blue[1] + 1), red], elements=crystals)


def guild_home():
    """The court where a guild holds its feast, with wine on the tables, and the den of its boss."""
    x, y = table("guildMap")["values"]["feast_to_pos"]
    court = Land(3600, 1950, "g", 41300)
    court.fill("m", court.wild(12, 0.58))
    wild_edge(court, depth=5)
    court.fill("s", court.way([(24, 36), (54, 32), (x, y)], 6))
    court.fill("p", court.disc(x, y, 19, 11))
    court.keep(court.way([(24, 36), (54, 32), (x, y)], 9) | court.disc(x, y, 21, 13) | court.disc(24, 36, 9, 7))
    court.put("hall", 76, 35, 17, 3, force=True)
    court.scatter(["peach", "lantern", "bamboo", "rock"], {(i, j) for j in range(court.h) for i in range(court.w)}, 6)
    wine = [(20631, x + dx, y + dy) for dx in (-12, -4, 4, 12) for dy in (-5, 5)]

    den = Land(3360, 2760, "n", 41350)
    den.fill("k", den.wild(11, 0.6))
    wild_edge(den, depth=7)
    den.fill("e", den.disc(56, 46, 24, 19, 0.3) | den.way([(56, 46), (56, 78)], 11))
    den.fill("p", den.disc(56, 46, 9, 8))
    den.keep(den.disc(56, 46, 21, 16) | den.way([(56, 46), (56, 78)], 9))
    den.scatter(["pillar", "rock", "dead"], {(i, j) for j in range(den.h) for i in range(den.w)}, 6)
    return [
        Plan(41300, "帮派驻地", "bangpai", GUILD, court, born=[(24, 36)], elements=wine, safe=court.box(0, 0, court.w, court.h)),
        Plan(41350, "首领禁地", "shouling", GUILD_BOSS, den, born=[(56, 70)]),
    ]


def wedding():
    """A garden with a red carpet from the gate to the hall. The couple stands in its middle, the feast around them."""
    garden = Land(3900, 2700, "g", 41800)
    garden.fill("m", garden.wild(12, 0.56))
    wild_edge(garden, depth=5)
    x, y = 84, 54
    way = [(26, 26), (52, 32), (x, y - 16), (x, y)]
    garden.fill("s", garden.way(way, 7))
    garden.fill("p", garden.disc(x, y, 24, 14))
    garden.fill("r", garden.box(x - 5, y - 14, 11, 30))
    garden.keep(garden.way(way, 10) | garden.disc(x, y, 26, 16) | garden.disc(26, 26, 9, 7))
    garden.put("hall", x - 8, y + 17, 17, 3, force=True)
    for dy in (-12, -6, 6, 12):
        garden.put("lantern", x - 8, y + dy, force=True)
        garden.put("lantern", x + 8, y + dy, force=True)
    garden.scatter(["peach", "peach", "willow", "lantern"], {(i, j) for j in range(garden.h) for i in range(garden.w)}, 6)
    dishes = [(20641, x + dx, y + dy) for dx in (-19, -12, 12, 19) for dy in (-5, 0, 5)]
    return Plan(41800, "姻缘殿", "hunli", WEDDING, garden, born=[(26, 26)], elements=dishes, safe=garden.box(0, 0, garden.w, garden.h))


def festival():
    """Where the bosses of the festival stand, for three bands of levels: a market between lanterns."""
    market = wilds(41510, "", "g", "mf", ["lantern", "peach", "lantern", "willow"], [], [(44, 34), (134, 102), (130, 30), (46, 104)], image="denghui")
    return [Plan(41510 + 10 * i, name, market.image, FESTIVAL, market.land, born=market.born) for i, name in enumerate(("灯会集市", "灯会山谷", "灯会禁地"))]


def journey():
    """The maps of the later way to the west, and the lairs beside them."""
    west, east, north, south = (12, 66), (168, 72), (92, 128), (96, 12)
    wuzhuang = wilds(10601, "五庄观", "g", "mf", ["peach", "pine", "willow"], [(10009, west), (10010, east), (10028, south)], [(44, 34), (134, 102), (130, 30)], range(20501, 20509))
    baoxiang = wilds(10701, "宝象国", "m", "fe", ["willow", "bamboo", "maple"], [(10011, west), (10012, east), (10022, north), (10030, south)], [(42, 100), (136, 104), (50, 30)], [20509])
    longgong = wilds(10801, "东海龙宫", "j", "w", ["pillar", "lantern", "rock"], [(10013, west), (10014, east), (10032, south)], [(48, 106), (138, 98), (128, 34)])
    huaguo = wilds(10901, "花果山", "m", "gw", ["peach", "peach", "pine"], [(10015, west), (10016, east), (10034, south)], [(46, 36), (138, 104), (126, 32)], range(20510, 20513))
    battlefield = wilds(11001, "古战场", "a", "en", ["tomb", "bones", "dead"], [(10017, west), (10018, east), (10036, south), (10038, north)], [(44, 104), (136, 100), (48, 32)], [20513, 20514], "arch")
    leiyin = wilds(11101, "雷音寺", "j", "ig", ["lantern", "pine", "pillar"], [(10019, west), (10040, south), (10042, east)], [(42, 36), (138, 102), (128, 30)], [20515, 20516])
    difu = wilds(11201, "地府", "a", "o", ["tomb", "lantern", "bones"], [(10043, west), (10044, south)], [(46, 102), (134, 104), (130, 36)], [20517], "arch")
    neutral = [
        wilds(20101, "流沙荒漠", "n", "e", ["dead", "rock"], [(10021, west)], [(46, 104), (136, 100), (126, 32)], landmark="arch"),
        wilds(20201, "东海之镜", "n", "wj", ["rock", "willow"], [(10023, west)], [(44, 102), (134, 106), (132, 30)]),
        wilds(20301, "遗迹山脊", "e", "ka", ["pillar", "rock", "dead"], [(10039, west)], [(48, 100), (132, 104), (134, 34)], landmark="arch"),
    ]
    for plan in neutral:
        plan.type = BOSS  # all may fight for them, whatever their level and the hour
    return [
        wuzhuang, baoxiang, longgong, huaguo, battlefield, leiyin, difu,
        *neutral,
        lair(wuzhuang, 10602, "万寿山", 10029), lair(baoxiang, 10702, "碗子山", 10031),
        lair(longgong, 10802, "龙宫深处", 10033), water_curtain_cave(),
        lair(battlefield, 11002, "修罗场", 10037), lair(leiyin, 11102, "雷音寺", 10041),
        lair(difu, 11202, "黄泉岸", 10045),
    ]


def boss_maps():
    """Where only those come whom the server lets in: the floors of the boss home, the underworld, the relic and the ridge."""
    def country(id, name, *looks, landmark="arch", extra=(), **rest):
        return wilds(id, name, *looks, [], [(row["posX"], row["posY"]) for row in table("boss")["boss"].values() if row["mapBid"] == id] + list(extra), landmark=landmark, **rest)

    def around(thing, *places):
        return [(thing, x + 5 * (-1) ** i, y + 2 * i - 3) for x, y in places for i in range(3)]
    spot = (84, 130)
    home = country(40100, "", "e", "mk", ["pillar", "lantern", "maple"], landmark="hall", extra=[spot], size=(5000, 5000), middle=(130, 38), image="boss1")
    hell = country(40600, "幽冥地府", "a", "ko", ["tomb", "bones", "dead"], image="youmingdifu")
    relic = country(40700, "三界灵墟", "j", "cn", ["pillar", "rock", "lantern"], size=(6500, 6500), middle=(161, 32), image="sanjielingxu")
    ridge = country(42900, "上古灵脉", "n", "ik", ["rock", "rock", "pine"], size=(7200, 6300), middle=(25, 171), image="shanggu")
    hell.monsters = around(31080, (70, 50), (112, 86), (110, 50))
    relic.monsters = around(31082, (140, 60), (128, 130)) + around(39400, (112, 64))[:2]
    relic.elements = around(20613, (130, 80), (80, 140))
    ridge.monsters = around(31081, (70, 130), (160, 70))
    ridge.elements = around(20611, (60, 150), (90, 80), (160, 140))
    floors = [Plan(40000 + 100 * n, f"Boss之家{word}层", home.image, WORLD_BOSS, home.land, born=home.born, monsters=around(39090 + 10 * n, spot)) for n, word in enumerate("一二三四", 1)]
    for plan in (hell, relic, ridge):
        plan.type = WORLD_BOSS
    return [*floors, hell, relic, ridge]


def islands():
    """Where the bosses of the world server live, in the middle of the sea. Both have the same shores."""
    home = table("kfWorld")["islandBoss"]
    places = [tuple(row["xy"]) for row in home.values() if row["mapBid"] == 43000]
    shore = wilds(43000, "", "g", "mj", ["peach", "pine", "rock", "bamboo"], [], places, landmark="arch", size=(7500, 5500), middle=(56, 83), image="shenshoudao")
    shore.land.fill("w", {(x, y) for y in range(shore.land.h) for x in range(shore.land.w)}, "k")
    found = []
    for id, name, beast in ((43000, "一", 31091), (43100, "二", 31092)):
        herd = [(beast, x + 5 * (-1) ** i, y + 2 * i - 3) for x, y in ((90, 60), (160, 90), (100, 130)) for i in range(4)]
        crystals = [(20614, x + 4 * (-1) ** i, y + 3 * i - 3) for x, y in ((84, 100), (160, 120), (150, 60), (200, 90)) for i in range(3)]
        bosses = [(int(bid), *row["xy"]) for bid, row in home.items() if row["mapBid"] == id]
        found.append(Plan(id, f"神兽岛{name}层", shore.image, ISLAND, shore.land, born=shore.born, elements=crystals, monsters=herd + bosses))
    return found


def realms():
    """Where the three realms fight: immortals, demons and buddhas come from three sides to the altar in the middle."""
    middle, camps = (63, 40), [(63, 68), (28, 24), (98, 24)]
    field = Land(3780, 2400, "c", 41700)
    for camp, soil in zip(camps, "jai"):
        field.fill(soil, field.way([camp, middle], 13) | field.disc(*camp, 13, 10, 0.3))
        field.keep(field.way([camp, middle], 9) | field.disc(*camp, 9, 7))
    field.fill("e", field.disc(*middle, 26, 17, 0.25))
    field.fill("p", field.disc(*middle, 8, 6))
    field.keep(field.disc(*middle, 20, 13))
    for dx, dy in ((-13, 0), (13, 0), (-7, 9), (7, 9), (-7, -9), (7, -9)):
        field.put("pillar", middle[0] + dx, middle[1] + dy, force=True)
    field.scatter(["lantern", "rock", "pillar"], {(x, y) for y in range(field.h) for x in range(field.w)}, 6)
    return Plan(41700, "三界斗法", "sanjiedoufa", REALMS, field, born=camps)


def worship():
    """Where the statues of the guilds' leaders stand: those of one server before the gate of heaven, those of all on an isle of their own."""
    places = table("worship")
    own, all = ([tuple(row["pos"]) for row in places[key]] for key in ("localPosData", "worldPosData"))
    gate = south_gate()
    isle = Land(2560, 1440, "c", 41501)
    isle.fill("j", isle.disc(44, 23, 36, 19, 0.25))
    isle.fill("i", isle.disc(46, 22, 22, 11, 0.2))
    isle.fill("r", isle.way([(20, 16), (40, 20), (56, 26)], 5))
    for place in all:
        isle.fill("p", isle.disc(*place, 3, 2))
    isle.keep(isle.disc(46, 24, 26, 13) | {cell for place in all for cell in isle.disc(*place, 6, 5)})
    isle.put("hall", 44, 40, 17, 3, force=True)
    isle.scatter(["peach", "lantern", "pillar"], {(x, y) for y in range(isle.h) for x in range(isle.w)}, 6)
    return [
        Plan(41500, "本服王者膜拜", gate.image, WORSHIP, gate.land, born=[(204, 33)], effects=[(8601, *place) for place in own], safe=gate.land.box(0, 0, gate.land.w, gate.land.h)),
        Plan(41501, "世界服王者膜拜", "kuafuwangzhemobai", WORSHIP, isle, born=[(24, 18)], effects=[(8601, *place) for place in all], safe=isle.box(0, 0, isle.w, isle.h)),
    ]


def plans():
    return [south_gate(), gao_village(), five_peaks(), changan(), country_side(), white_tiger_ridge(), bone_cave(), beast_paradise(), *journey(), *ice_and_fire(), *arenas(), *guild_fields(), guild_war(), *guild_home(), wedding(), *festival(), *boss_maps(), *islands(), realms(), *worship()]
