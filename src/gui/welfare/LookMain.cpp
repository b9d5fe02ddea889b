// The scriptures: tasks in classes, each of which grants a chapter or a pet when all of it is done.
#include <algorithm>

#include "controls/RewardIcons.h"
#include "core/config/ChapterConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/config/PetConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/events/WelfareController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "gui/common/BigPrize.h"

using Welfare = WelfareController;

// Opens a tab for each scripture class and fills it with the tasks of that class and what it
// grants. LookMain gives every tab the same page and passes the tab number on as its argument, by
// which LookMainClass finds its config. Both read their states from the welfare controller and
// refresh on s10607 and s10608. Claims for one task or for the whole class share one ask_ and
// leave as c10608.
class LookMain final : public BaseWindow {
public:
    explicit LookMain(const Args& args) : BaseWindow(387, args) {
        for (const auto& [id, row] : ChapterConfig::getLookClassList().entries()) navList[row["class"].toInt()] = "welfare.LookMainClass";
        on([this](const msg::s10607&) { showRed(); });
        on([this](const msg::s10608&) { showRed(); });
        showRed();
    }

private:
    Args pageArgs(int tab) override { return Args(tab); }
    void showRed() {
        for (const auto& [tab, module] : navList) setRedPointVisible(tab, Welfare::getInstance().lookClassReds.contains(tab));
    }
};

// The page of one class. Rows and grant come from config and are set up once in the constructor;
// show then brings only states, progress and counts up to date, and can run as often as messages
// arrive.
class LookMainClass final : public UIer {
public:
    explicit LookMainClass(const Args& args)
        : UIer("FuLiXiTong.TianCiJingShu"),
          classId_(args.get<int>(0, 1)),
          row_(takeRow("Image_1")),
          box_(takeRow<Image>("ImageBoxBG")),
          link_(takeRow("Text_qianwang")) {
        for (const Value& row : class_["list"].items()) rows_.push_back(row);
        // Due sorts as 0, unfinished as 1 and taken as 2, with the id deciding between equals: a
        // due task 7 stands before an unfinished task 3, and a taken task 1 comes last.
        std::ranges::stable_sort(rows_, {}, [this](const Value& row) {
            const int status = stateOf(row).status();
            return std::pair(status == Welfare::Due ? 0 : status == Welfare::Taken ? 2 : 1, row["id"].toInt());
        });
        setControlTouch("ButtonHuoDeJinShu", [this] { ask_([this] { welfare_.c10608(Welfare::OfClass, classId_); }); });
        on([this](const msg::s10607&) { show(); });
        on([this](const msg::s10608&) { ask_.answered(), show(); });
        class_["type"].toInt() == kChapter ? showChapter() : showPet();
        show();
    }

private:
    enum Kind { kChapter = 1, kPet };
    static constexpr int kMonsters = 127;  // a label: the task names monsters

    // A task without an entry yields a default message, so callers can read its fields without a
    // check. Using find keeps the lookup from adding entries to the controller's map.
    msg::Scripture stateOf(const Value& row) const {
        const auto known = welfare_.lookProList.find(row["id"].toInt());
        return known == welfare_.lookProList.end() ? msg::Scripture() : known->second;
    }

    // A button while there is something to claim, else a picture that says why not.
    void showState(Node& below, std::string_view button, int state) {
        auto& claim = getControl(below, button);
        claim.setVisible(state == Welfare::Due);
        GM::updateRedPoint(&claim, state == Welfare::Due);
        auto& picture = getControl<Image>(below, "Image_ZhuangTai");
        picture.setVisible(state != Welfare::Due);
        picture.setPicture(state == Welfare::Taken ? "UIImages/common_tubiao_yilingqu.png" : "UIImages/common_tubiao_weidacheng.png");
    }

    void show() {
        // Counts the tasks whose reward was taken, not those merely finished: of 10 tasks with 4
        // taken and 2 due, the text reads (4/10).
        const auto done = std::ranges::count_if(rows_, [this](const Value& row) { return stateOf(row).status() == Welfare::Taken; });
        const auto state = welfare_.lookStates.find(classId_);
        setText("TextJinShuJinDu", fmt::format("({}/{})", done, rows_.size()));
        showState(getControl("Image_50"), "ButtonHuoDeJinShu", state == welfare_.lookStates.end() ? 0 : state->second);
        getControl<ListView>("ListView_1")
            .fill(
                *row_, rows_, [this](Node& line, const Value& row) { showTask(line, row); },
                [](const Value& row) { return row["id"].toInt(); });
    }

    void showTask(Node& line, const Value& row) {
        const msg::Scripture state = stateOf(row);
        // Only the first asset is shown: its element 0 picks the icon and element 1 is the amount.
        const Value& asset = row["assets"].at(0);
        const bool isHunt = row["label"].toInt() == kMonsters;
        setText(line, "Text_Desc", fill(Language::get("welfare", 9), row["desc"].text()));
        getControl<Image>(line, "Image_41")
            .setPicture(fmt::format("UIImages/{}.png", GameDataConfig::getGameInfo("role_assets", asset.at(0).toInt())["icon"].text()));
        setText(line, "Text_Num", asset.at(1).toText());
        setText(line, "Text_Proc", fmt::format("({}/{})", state.proc(), row["proc"].toInt()));
        getControl(line, "Text_3").setVisible(!isHunt && classId_ != kWithoutGifts);
        auto& list = getControl<ListView>(line, "ListViewItem");
        if (isHunt) showMonsters(list, row, state);
        else {
            std::vector<Reward> rewards;
            // The items differ by career, hence the lookup by the role's own. Each entry holds a
            // bid and a star but no amount, so the number is fixed at 1.
            for (const Value& item : row["item"][RoleController::getInstance().roleBaseVo.career].items())
                rewards.push_back({.bid = item.at(0).toInt(), .num = 1, .star = item.at(1).toInt()});
            RewardIcons::in(list, rewards, kFromHere);
        }
        showState(line, "ButtonLingQu", state.status());
        // The id is copied because the handler outlives this call, and it is set anew on each
        // redraw so that a line claims the task it shows now.
        setControlTouch(
            getControl(line, "ButtonLingQu"), [this, id = row["id"].toInt()] { ask_([&] { welfare_.c10608(Welfare::OfScripture, id); }); });
    }

    // Puts one box per monster into the list, with the slain ones taken from exts: for monsters
    // 101, 102 and 103 with 102 in exts, only the middle box turns grey and gets its tick.
    void showMonsters(ListView& list, const Value& row, const msg::Scripture& state) {
        list.fill(*box_, row["mons"].items(), [&](Node& box, const Value& monster) {
            const int bid = monster.toInt();
            const bool isSlain = std::ranges::find(state.exts(), bid) != state.exts().end();
            auto& face = getControl<Image>(box, "Image_Guai");
            face.setPicture(ResPathManager::getMonIcon(bid));
            // The cast holds because box_ was taken as an Image; a template of another kind would
            // make it throw std::bad_cast.
            for (Image* picture : {&face, &dynamic_cast<Image&>(box)}) picture->setGrey(isSlain);
            getControl(box, "Image_Gou").setVisible(isSlain);
            setControlTouch(box, [bid] { UIManager::loadUILayer(495, bid); });
        });
        // Added after the fill so that it stands behind the monsters. The handler keeps its own
        // copy of the link, as it runs long after this call.
        const Value& link = row["link"].at(0);
        if (link && GameLinkUtil::leadsAnywhere(link)) setControlTouch(*list.push(link_->clone()), [link] { GameLinkUtil::link(link); });
    }

    // --- What the class grants

    void showGrant(const std::string& name, const std::string& picture) {
        setText("TextJinShu", name);
        getControl<Image>("ImageJinShu").setPicture(picture);
        const std::string& effect = class_["effectDesc"].text();
        // Without an effect the text is blanked, since the phrase around it would otherwise stand
        // there with nothing filled in.
        setText("TextXiaoGuo", effect.empty() ? "" : fill(Language::get("welfare", 10), effect));
    }

    void showChapter() {
        // For a chapter class arg holds two numbers that together find the chapter; showPet reads
        // only the first and takes it as the bid of an item.
        const Value& chapter = ChapterConfig::getChapterInfoByIndex(class_["arg"].at(0).toInt(), class_["arg"].at(1).toInt());
        showGrant(chapter["titleTask"].text(), ResPathManager::getChapterIcon(chapter["icon"].text()));
        showChapterPrize(*this, chapter, class_["showDesc"].text());
    }

    void showPet() {
        const int item = class_["arg"].at(0).toInt();
        const Value& pet = PetConfig::getPetByItem(item);
        showGrant(pet["name"].text(), ResPathManager::getItemImageByBid(item));
        showPetPrize(*this, pet);
    }

    static constexpr int kWithoutGifts = 5, kFromHere = 316;
    const int classId_;
    // Must stay below classId_: members are initialised in the order of their declaration, and
    // this lookup already needs the number.
    const Value& class_ = ChapterConfig::getLookChapterByClass(classId_);
    Welfare& welfare_ = Welfare::getInstance();
    const std::unique_ptr<Node> row_, box_, link_;
    std::vector<Value> rows_;  // in the order in which they are shown as long as the page lives
    const AskOnce ask_{*this};
};

WINDOW("welfare.LookMain", LookMain)
WINDOW("welfare.LookMainClass", LookMainClass)
