// The tips of the items that activate wings: how the wings look, and what they give.
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/growth/WingController.h"
#include "engine/base/Format.h"
#include "gui/common/ItemTipsBase.h"
#include "gui/wing/WingModel.h"

class ItemTipsWing final : public ItemTipsBase {
public:
    // The description goes in before the missing row is dealt with, so an item without a wing row
    // still gets its header and description, and the rest is left out.
    explicit ItemTipsWing(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.ChiBang", args) {
        initTop();
        initItemType();
        const Value& wing = WingConfig::getWingDataByItem(tips().bid);
        const int bid = wing["bid"].toInt(), turn = wing["careerSub"].toInt();
        setText("Text_ZhiYe", turn ? fill(Language::get("wing", 8), numToChar(turn)) : "");
        const WingController::WingStar* look = WingController::getInstance().getWingStarData(bid);
        // Three cases: no wing row leaves the text blank, star data from the controller gives the
        // star count, and a wing without such data gets the text that stands for not activated.
        setText("Text_JiHuo", !wing ? "" : look ? fmt::format("已激活：{}星", look->star) : Language::get("wing", 9));
        initItemDesc();
        if (!wing) return;
        showWingModel(pushNode(std::make_unique<Node>(Size{0, 200})), bid, .6f);
        // A wing that is not activated previews star 0, while one at 3 stars lists the attributes
        // and the power of star 3.
        const int star = look ? look->star : 0;
        pushTitle(look ? "当前属性" : "激活后");
        for (const Value& attr : WingConfig::getWingStarAttr(bid, star).items())
            pushText(attrText(attr["code"].toInt(), attr["value"].toDouble()), GameConfig::GREEN);
        pushText(fmt::format("战力 +{}", WingConfig::getWingStarPower(bid, star)), GameConfig::ORANGE);
    }
};

WINDOW("common.ItemTipsWing", ItemTipsWing)
