// What all item tips share: the frame, its head, a scrolling list of sections, and the buttons beside it. One kind of tips is
//
//     class ItemTipsNormal final : public ItemTipsBase {
//     public:
//         explicit ItemTipsNormal(const Args& args) : ItemTipsBase("DaoJuTiShiKuang.DaoJuWenZi", args) {
//             initTop();
//             pushTitle("宝石属性");
//             pushText("攻击 +20", GameConfig::GREEN);
//         }
//     };
//     WINDOW("common.ItemTipsNormal", ItemTipsNormal)
//
// The layout includes DaoJuTiShiKuang.Kuang and adds to its head, and a `Panel_Xia` for a foot. ItemTips.cpp names the module
// of each ItemTipsType, and places the tips, alone or beside the worn piece. Afterwards they take the height of what they hold.
#pragma once

#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/item/ItemTips.h"
#include "core/pop/UIer.h"

class ItemIcon;

class ItemTipsBase : public UIer {
public:
    ItemTipsBase(std::string_view layoutKey, const Args& args);  // args: the ItemTips, and the id of its button set
    void ready() override;
    const ItemTips& tips() const { return tips_; }  // what they tell about
    void onTouchEnded();  // anywhere but on a button: closes them, with the worn piece beside them

protected:
    static constexpr Color kTitle = GameConfig::YEYYLOW;

    const ItemInfoVo& info() const { return *info_; }  // never missing
    const BagItem* item() const { return tips_.item ? &*tips_.item : nullptr; }  // none, when a kind of item is shown
    const ItemTipsEx& exData() const { return tips_.exData; }
    void setCurNum(int64_t num) { tips_.curNum = num; }  // what the buying buttons take

    // --- The head
    ItemIcon& initTop();  // icon with its marks, name, and from which level it is used
    ItemIcon& initTop(const std::string& name, int quality);  // for those that have another name or quality than their kind
    void initItemType();
    // With DaoJuTiShiKuang.PingFen in the layout. Nobody knows them: question marks.
    void showScores(int64_t equip, int64_t total, bool isKnown = true);

    // --- The list. Texts wrap at its width.
    void pushTitle(std::string_view text);  // of a section, apart from the one before
    Label& pushText(std::string_view text, Color color = GameConfig::WHITE, int fontSize = 20);
    RichText& pushRichText(std::string_view markup, Color color = GameConfig::WHITE, int fontSize = 20);
    void pushGap(float height);
    Node& pushNode(std::unique_ptr<Node> node);  // made as wide as the list
    void initItemDesc();  // contents of gifts, attributes of gems, the texts of the item
    // "攻击 +20", by the code of the attribute; other forms are texts of the section "itemtips" with two places.
    static std::string attrText(int code, double value, int form = 6);

private:
    void checkGiftDesc();
    void checkGemAttr();
    void addOperBtns();
    void adaptHeight();

    ItemTips tips_;
    const ItemInfoVo* info_;
    int buttonsId_;
    ListView& list_;
};
