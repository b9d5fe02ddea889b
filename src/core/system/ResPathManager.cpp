/*
 * Builds the paths of pictures from ids, some directly and some through a row of a config table.
 * Icons that pass through existing() fall back to a default picture of their folder; the other
 * paths are returned unchecked, so the file may be missing. An empty string stands for an unknown
 * row or a value out of range in those methods that test for it. The last two methods create
 * effects instead of paths.
 */
#include "core/system/ResPathManager.h"

#include "controls/ParticleNode.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/system/GetConfig.h"
#include "engine/base/Format.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"

namespace {

std::string png(std::string_view folder, std::string_view name) { return std::string(folder) + std::string(name) + ".png"; }
std::string png(std::string_view folder, int id) { return png(folder, std::to_string(id)); }

// The picture when there is one, else the folder's default, with two lines in the log. Where that is missing too, the
// picture is drawn as its own: a VIP badge shows its level.
std::string existing(const std::string& path, std::string_view folder, std::string_view standard, const char* missing, const char* taken) {
    if (Files::exists(path)) return path;
    // An id without a file and without a default keeps its own path. A path ending in "/.png"
    // comes from an empty name and takes the default in any case.
    if (!path.ends_with("/.png") && !Files::exists(std::string(folder) + std::string(standard))) return path;
    Logger::debug(missing + path);
    Logger::debug(std::string(taken) + std::string(standard));
    return std::string(folder) + std::string(standard);
}

// The same with the place of the file itself, where there is one.
std::string existingFull(std::string_view folder, std::string_view name, std::string_view standard, const char* missing, const char* taken) {
    // Where the file has no full path, the relative one is returned, so the result is not empty.
    std::string path = existing(png(folder, name), folder, standard, missing, taken), full = Files::fullPath(path);
    return full.empty() ? path : full;
}

const Value& monster(int bid) { return GetConfig("mon")[bid]; }

}  // namespace

std::string ResPathManager::getSkillIcon(int iconId, bool small) {
    // Id 20000 is looked for in icon/skill_big/, 20100 in icon/skill/. The default lies in
    // icon/skill/ for both, and `small` rules out the big folder.
    bool big = !small && (iconId % 10000 == 0 || iconId == 71100 || iconId == 71500);
    return existing(png(big ? "icon/skill_big/" : "icon/skill/", iconId), "icon/skill/", "10300.png", "技能图标路径为空:", "使用默认图标");
}
std::string ResPathManager::getShopResIcon(int assetId) {
    return existingFull("icon/item/", std::to_string(assetId), "21001.png", "资产图标路径为空:", "使用默认图标");
}
std::string ResPathManager::getRideHead(int mountId) {
    return existingFull("icon/head/ride/", std::to_string(mountId), "1000.png", "坐骑头像路径为空:", "使用默认头像");
}
std::string ResPathManager::getVipIcon(int vipLevel) {
    // A level without a vipIcon text asks for 0.png, and then for the default 1.png.
    return existingFull("icon/vip/", GetConfig("vip")["data"][vipLevel]["vipIcon"].text("0"), "1.png", "VIP图标径为空:", "使用默认图标");
}
std::string ResPathManager::getIdentityImage(int identityId) {
    // Identity 3 gives 10003.png, which is also the default.
    return existingFull("icon/car/", std::to_string(10000 + identityId), "10003.png", "神秘身份图标路径为空:", "使用默认图标");
}
std::string ResPathManager::getTalismanHead(int talismanId) {
    return existingFull("icon/item/", std::to_string(talismanId), "1001.png", "法宝头像路径为空:", "使用默认头像");
}
std::string ResPathManager::getFashionIcon(int resId) {
    return existingFull("icon/item/", std::to_string(resId), "1001.png", "时装图标路径为空:", "使用默认头像");
}

std::string ResPathManager::getItemImageByBid(int itemBid) {
    const Value& item = GetConfig("item")[itemBid];
    if (!item) return "";
    int type = item["type"].toInt();
    // These four types have their pictures in a folder of their own; the file name comes from
    // itemRes in both cases, not from the bid.
    bool spirit = type == 800 || type == 802 || type == 803 || type == 804;
    return png(spirit ? "icon/shenshi/" : "icon/item/", item["itemRes"].toText());
}
std::string ResPathManager::getItemQualityImage(int quality) {
    static constexpr const char* colors[] = {"bai", "lan", "zi", "cheng", "hong", "fen"};
    // The quality is an index into the names: 3 gives common_ubox_cheng.png. The test must keep
    // step with the length of the array.
    return quality >= 0 && quality < 6 ? png("UIImages/common_ubox_", colors[quality]) : "";
}
std::string ResPathManager::getEquipResByPos(int pos) {
    const std::string& res = GameConfig::EquipPosMap(pos).res;
    return res.empty() ? "" : png("UIImages/", res);
}
std::string ResPathManager::getRuneIcon(int runeId) {
    const Value& rune = GetConfig("rune")[runeId];
    return rune ? png("icon/fuwen/", rune["png"].toText()) : "";
}
std::string ResPathManager::getRuneTypeIcon(int runeType) {
    // A type is shown by the icon of one of its runes: type 2 asks for rune 2401, and the result
    // is empty if the table has no such row.
    return runeType == 0 ? "UIImages/word_feng_bg.png" : getRuneIcon(runeType * 1000 + 401);
}
std::string ResPathManager::getRunePosIcon(int pos) { return pos == 0 ? "UIImages/word_feng.png" : png("UIImages/word_feng", pos); }

// Made from the bid itself without a look at the table, unlike the three below, so an unknown
// monster gets a path too.
std::string ResPathManager::getMonsterHeadByBid(int monsterBid) { return png("icon/head/monster/monster", monsterBid); }
std::string ResPathManager::getMonIcon(int monsterBid) {
    const Value& row = monster(monsterBid);
    return row ? png("icon/mon/", row["icon"].toText()) : "";
}
std::string ResPathManager::getMonBody(int monsterBid) {
    const Value& row = monster(monsterBid);
    return row ? png("icon/banshenxiang/", row["halfResid"].toInt()) : "";
}
std::string ResPathManager::getMonPicByBid(int monsterBid) {
    const Value& row = monster(monsterBid);
    // The name is built from resId, not from the bid: resId 305 gives
    // monsters_head/305_1_0001.png.
    return row ? "monsters_head/" + row["resId"].toText() + "_1_0001.png" : "";
}
std::string ResPathManager::getNpcRes(int resId) { return resId ? "bust/" + std::to_string(resId) + GameConfig::RES_SUFFIX : ""; }
// Career and id are joined without a separator: career 1 with resId 20 gives bust/120.png.
std::string ResPathManager::getRoleNpcRes(int career, int resId) { return resId ? png("bust/" + std::to_string(career), resId) : ""; }

// The caller's name must bring its own ending, as no ".png" is added here.
std::string ResPathManager::getCareerHead(std::string_view image) { return "UIImages/" + std::string(image); }
// The 1 is part of the file name: career 2 gives 21.png.
std::string ResPathManager::getCareerIcon(int career) { return "UIImages/" + std::to_string(career) + "1.png"; }
std::string ResPathManager::getRoleBgByCareer(int career) { return png("UIImages/profession", career); }
std::string ResPathManager::getRealmIcon(int realm) {
    static constexpr const char* realms[] = {"xian", "mo", "yao"};
    if (realm > 3) return "";
    // Realms count from 1, the array from 0. Values below 1 are taken as 1, so 0 and 1 both give
    // "xian", and 3 gives "yao".
    return png("UIImages/message_professional_", realms[realm < 1 ? 0 : realm - 1]);
}
std::string ResPathManager::getTouXianIcon(int touxian) {
    // Without a resId in the table, picture 1 is used.
    return png("icon/touxian/", GetConfig("touxian")["data"][touxian]["resId"].toInt(1));
}
std::string ResPathManager::getTitleImage(int resId) { return png("icon/title/", resId); }
std::string ResPathManager::getGuildPosName(int position) {
    return position >= 1 && position <= 3 ? GameConfig::FactionJobName(position) : "";
}

std::string ResPathManager::getChapterIcon(std::string_view name) { return png("icon/jingshu/", name); }
std::string ResPathManager::getBuffIcon(int iconId) { return png("icon/bufficon/", iconId); }
std::string ResPathManager::getAnswerImage(int id) { return png("bust/", id); }
std::string ResPathManager::getSpecialImage(int index) { return png("icon/special/", index); }
std::string ResPathManager::getBookHeadByFaceId(int faceId) { return png("icon/book/", faceId); }
std::string ResPathManager::getMainUiSysIcon(std::string_view file) { return "UIImages/" + std::string(file); }

ParticleNode* ResPathManager::playParticle(std::string_view resId, bool once, Node* obj, float offx, float offy, float speed) {
    if (!obj) return nullptr;
    // The particles become a child of obj, which owns them; the returned pointer must not be used
    // after they are gone.
    auto* particles = obj->make<ParticleNode>();
    // The offsets widen the area, and half of each is taken off the position: at a width of 100
    // and offx 20 the area is 120 wide and placed at -10.
    particles->setSize(obj->size().width + offx, obj->size().height + offy);
    particles->setPosition(-offx / 2, -offy / 2);
    particles->setParticleFile(resId);
    // The speed counts only for a single run; circlePlay() does not get it.
    if (once) particles->play(speed);
    else particles->circlePlay();
    return particles;
}

std::unique_ptr<FrameAnimator> ResPathManager::qualityEffect(int quality) {
    // The effect's id is kept as text. Text that is no whole number gives 0, and the caller then
    // gets nullptr, so the result has to be tested before it is added to a node.
    const int id = static_cast<int>(parseWhole(GameConfig::ColorMap::qualityEffect(quality), 0));
    if (!id) return nullptr;
    auto effect = FrameAnimator::create(id);
    effect->play();
    return effect;
}
