// The skill books that add to the chances of raising a potential. It is given them, and answers with the chosen one's place among them.
#include "controls/ItemIcon.h"
#include "core/config/ChapterConfig.h"
#include "core/config/ItemConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/items/RoleBagController.h"

// Fills a dialog with one row per book from the first argument, showing how many are held and
// needed and what the book adds to the rate. A tap closes the dialog and hands the row's place to
// the function in the second argument, so the caller must keep its books in the same order until
// then.
class ChapterRateBookList final : public UIer {
public:
    explicit ChapterRateBookList(const Args& args) : UIer("NewSkillSystem.ShuLieBiao") {
        setDialog();
        size_t index = 0;
        const auto sample = takeRow("Panel_Shu");
        getControl<ListView>("ListView_Shu")
            .fill(*sample, args.get<std::vector<PotentialLevel::Book>>(), [&](Node& row, const PotentialLevel::Book& book) {
                const ItemInfoVo* item = ItemConfig::getItemByBid(book.itemBid);
                ItemIcon::in(getControl(row, "Panel_Icon"), book.itemBid,
                    {.Limit = {{RoleBagController::getInstance().getBagItemNumByBid(book.itemBid), book.num}}});
                // An item that is not in the table is shown by its number.
                setText(row, "Text_Ming", item ? item->name : std::to_string(book.itemBid));
                setText(row, "Text_JiLv", fmt::format("成功率+{}%", book.rate));
                // The index is copied, so each row keeps its own place, counted from 0; a
                // reference would point to a local that is gone by the time of a tap.
                setControlTouch(row, [this, index, chosen = args.get<std::function<void(size_t)>>(1)] {
                    close();
                    if (chosen) chosen(index);
                });
                ++index;
            });
    }
};

WINDOW("chapter.ChapterRateBookList", ChapterRateBookList)
