/*
 * Builds the parts that tips of worn pieces have in common. Derived tips call the protected
 * helpers in the order in which the parts shall stand, since each attribute helper appends a title
 * and its lines below what is there.
 */
#include "gui/common/ItemTipsWorn.h"

#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "core/config/GameDataConfig.h"
#include "core/system/Language.h"
#include "engine/base/Format.h"

void ItemTipsWorn::initTop(int level, bool isWorn) {
    ItemTipsBase::initTop(level > 0 ? fmt::format("{}+{}", info().name, level) : info().name, info().quality).setNumStr(0);
    getControl("Image_yizhuangbei").setVisible(isWorn);
}

void ItemTipsWorn::pushBaseAttrs(const Value& attrs, const Value& bonus) {
    std::map<int, double> more;
    // Indexed by attribute code, so a code that comes twice in the bonus keeps its last value.
    for (const Value& attr : bonus.items()) more[AttrLines::codeOf(attr)] = AttrLines::valueOf(attr);
    pushTitle(Language::get("itemtips", 2));
    for (const Value& attr : attrs.items()) {
        const int code = AttrLines::codeOf(attr);
        std::string line = attrText(code, AttrLines::valueOf(attr), 5);
        // A code without a bonus is read as 0 here and gets no addition. A bonus whose code is not
        // among the basic attributes is not shown.
        if (more[code] > 0)
            line += fill(
                Language::get("itemtips", 14), GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), more[code]));
        pushText(line, GameConfig::DEFAULT);
    }
}

void ItemTipsWorn::pushSpecialAttrs(std::string_view title, std::vector<Special> specials, int form) {
    // Dropping the empty ones first keeps the title away when nothing is left, and lets the loop
    // read entry 0 of each.
    std::erase_if(specials, [](const Special& special) { return !special.attrs.size(); });
    if (specials.empty()) return;
    pushTitle(title);
    for (const Special& special : specials)
        pushText(attrText(AttrLines::codeOf(special.attrs.at(0)), AttrLines::valueOf(special.attrs.at(0)), form),
            GameConfig::ColorMap::item(special.quality));
}
