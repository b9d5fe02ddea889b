// Raising the stage of the worn rings: each becomes the ring of the next stage, of the same quality.
#include "controls/ItemIcon.h"
#include "controls/ItemPrice.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/PublicFunction.h"
#include "ctrl/items/EquipController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "equip.pb.h"
#include "gui/strengthen/ForgePage.h"

// Shows the chosen ring, the ring it would become and the price of the step. The request names
// only the place, and the worn ring is read afresh whenever show() runs. The preview is a copy
// built by nextOf(), so nothing in the bag changes until the answer has come.
class EquipStageUp final : public ForgePage {
public:
    EquipStageUp()
        : ForgePage("QiangHuaXiTong.ShengJie",
              {.piece = "ImageDangQianZhuangBei", .materials = {"ImageDangQianZhuangBei", "ImageXiaoHao"}, .target = "ImageZhuangBeiYuLan"}) {
        setControlTouch("buttonJinJie", [this] { ask([this] { EquipController::getInstance().c11386(chosen().pos); }); });
        // An answer of either kind releases ask. Success is celebrated only for the place still
        // chosen, as the player may have moved to the other ring meanwhile.
        on([this](const msg::s11386& d) {
            ask.answered();
            if (d.code() == 1 && d.pos() == chosen().pos) succeed();
        });
    }

private:
    // Positions from Ring1 upwards count as rings. Empty places are left out, which is why isDue()
    // can use the piece without a test.
    bool lists(const Place& at) const override { return at.piece && at.pos >= GameConfig::EquipPos::Ring1; }
    bool isDue(const Place& at) const override { return EquipController::checkRingStageUp(*at.piece); }

    void show(const Place& at) override {
        const int stage = at.piece ? ItemConfig::infoOf(at.piece->bid).itemStage : 0;
        // The row for the step from this stage to the next. It is empty at the last stage, but
        // also when there is no ring.
        const Value step = at.piece ? EquipConfig::getRingStageUpData(stage) : Value();
        // True without a ring as well, so the lines below test at.piece where a missing ring and a
        // finished one must look different.
        const bool isTop = !step;
        for (const char* below : {"Jieshu1", "Image_jiantou", "Jieshu2"}) getControl(below).setVisible(!isTop);
        getControl("TextXiaJiYuLan").setVisible(!at.piece || !isTop);
        getControl("Image_shengjie").setVisible(at.piece && isTop);
        getControl("buttonJinJie").setVisible(at.piece);
        setText("Jieshu1", fill(Language::get("itemtips", 1), stage));
        setText("Jieshu2", fill(Language::get("itemtips", 1), stage + 1));
        setText("TextTips2", fill(Language::get("equip", 56), numToChar(step["careerSubLimit"].toInt64())));
        // A hint that shows only while the role is below the limit; it goes once career_sub has
        // reached it.
        getControl("TextTips2").setVisible(RoleController::getInstance().roleBaseVo.career_sub < step["careerSubLimit"].toInt());
        ItemPrice::in(getControl("ImageXiaoHao"), Reward::of(step["costItems"].at(0)), kUi);
        GM::updateRedPoint(&getControl("buttonJinJie"), at.piece && isDue(at));
        // No ring, no preview: an icon left from an earlier choice is taken away.
        if (!at.piece) return getControl("ImageZhuangBeiYuLan").removeChildren();
        // A ring at the last stage stands for itself in the preview.
        const BagItem next = isTop ? *at.piece : nextOf(*at.piece, stage + 1);
        ItemIcon::in(getControl("ImageZhuangBeiYuLan"), next).setItemTipEx(kUi, next, {.showMode = true}, {.isWearEquip = true});
    }

    // The ring as it will be: which legendary attributes it gets is not settled, the tips tell all that are possible.
    static BagItem nextOf(const BagItem& ring, int stage) {
        // The new ring is found by stage and quality, and the quality comes from the old ring: one
        // of stage 6 looks for the ring of stage 7 with equal quality.
        const int quality = ItemConfig::infoOf(ring.bid).quality, bid = EquipConfig::getRingBidByStage(stage, quality);
        BagItem next = ring;
        // If the table has no such ring, the old bid stays and the preview still has an item to
        // show.
        if (bid) next.bid = bid;
        // The set and the scores belong to the ring as it is now and must not be shown for the
        // next one.
        next.taozhuang_id = 0;
        next.eqm_bscore = next.total_score = 0;
        // The old ids are dropped before the possible ones go in, or both would stand in the tips
        // together.
        next.chuanqi_ids.clear();
        for (const Value& id : EquipConfig::getChuanQiAttrPreIds(quality, ring.chuanqi_star, stage).items())
            next.chuanqi_ids.push_back(id.toInt());
        return next;
    }
};

WINDOW("strengthen.EquipStageUp", EquipStageUp)
