// The tips of fashion items: how the fashion looks, and what it gives.
#include "core/config/CareerConfig.h"
#include "core/system/Language.h"
#include "ctrl/role/RoleController.h"
#include "gui/common/ItemTipsBase.h"
#include "gui/common/RoleFigure.h"

class ItemTipsFashion final : public ItemTipsBase {
public:
    // look_ is taken out of the layout first and returns to the list only through showLook(), so
    // tips without a known fashion do not show an empty frame.
    explicit ItemTipsFashion(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.ShiZhuang", args), look_(takeRow("Panel_Look")) {
        initTop();
        initItemType();
        const int career = info().condition.career;
        setText("Text_ZhiYe", fmt::format("适用职业：{}", career ? CareerConfig::getCareerName(career, 0) : Language::get("itemtips", 50)));
        const int id = tips().custom.fashionId;
        // A fashion id handed in with the tips wins; with id 0 the fashion is looked up by the
        // item.
        const FashionRow* fashion = id ? RoleFashionConfig::getFashion(id) : RoleFashionConfig::getFashionByItem(tips().bid);
        getControl("Text_JiHuo").setVisible(fashion);
        initItemDesc();
        if (!fashion) return;
        const int now = RoleController::getInstance().getFashionNum(fashion->id);
        setText("Text_JiHuo", fmt::format("已激活：{}/{}", now, fashion->maxNum));
        showLook(*fashion);
        // With none activated yet, grade 1 is shown as what the first one would give, and the
        // title below says so.
        const FashionRow::Grade& grade = fashion->grade(std::max(now, 1));
        pushTitle(now ? "当前属性" : "激活后");
        for (const auto& [code, value] : grade.attr) pushText(attrText(code, static_cast<double>(value)), GameConfig::GREEN);
        pushText(fmt::format("战力 +{}", grade.power), GameConfig::ORANGE);
    }

private:
    // Can run only once, as the last step gives look_ away to the list. The picture is therefore
    // put into it before that.
    void showLook(const FashionRow& fashion) {
        Node& place = getControl(*look_, "Panel_RenWu");
        // A fashion that belongs to a part of the figure is shown on one; any other is shown as a
        // plain picture.
        if (const auto part = fashionPart(fashion.type)) showRoleFigure(place).set(*part, fashion.panelId);
        else place.make<Image>(fashionPicture(fashion))->bind({});
        pushNode(std::move(look_));
    }

    std::unique_ptr<Node> look_;
};

WINDOW("common.ItemTipsFashion", ItemTipsFashion)
