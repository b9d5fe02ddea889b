// The players' market: goods of others, the own stall, and purchase requests.
#include "controls/GroupList.h"
#include "controls/ItemIcon.h"
#include "core/config/GameConfig.h"
#include "core/network/Neter.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/GetConfig.h"
#include "ctrl/items/MarketController.h"
#include "ctrl/role/RoleController.h"
#include "market.pb.h"

namespace {

// Builds the market window from pages that it names by module: buying, the own stall and purchase
// requests. The buying and the request page share a base, which fills a list of groups, remembers
// the open one and puts a matching list into the panel on the right. Opening a group asks for its
// counts; the answers come later as events and are written both into cached numbers and into the
// rows on screen. A search dialog knows nothing of the pages: it dispatches the rows it found, and
// the page that is shown at that moment turns them into a query.
constexpr int kMarket = 18;

MarketController& market() { return MarketController::getInstance(); }

struct Group {
    int id;
    std::string name;
    std::vector<Value> group;  // its kinds of goods
};

// A row's itemBid is either one number or a list of them, and the result is flat: rows with 5 and
// [6, 7] give 5, 6, 7. The order of the rows is kept and duplicates stay in. For a plain number
// the second loop counts on items() being empty.
std::vector<int> bidsOf(const std::vector<Value>& found) {
    std::vector<int> bids;
    for (const Value& row : found) {
        if (!row["itemBid"].isList()) bids.push_back(row["itemBid"].toInt());
        for (const Value& bid : row["itemBid"].items()) bids.push_back(bid.toInt());
    }
    return bids;
}

}  // namespace

// The groups with their kinds of goods on the left, and on the right what the chosen one holds.
class MarketPage : public UIer {
protected:
    // Sets callbacks but doesn't fill the list. The derived constructors do that in their bodies,
    // when choose and opened already lead to the derived class; a group opened from here would run
    // into pure virtual methods.
    MarketPage()
        : UIer("ShiChangXiTong.ShiChang"), groups_(*getControl("Panel_Groups").make<GroupList<Group>>(getControl("Panel_Groups"))) {
        groups_.fillGroup = [this](Node& row, const Group& group) {
            setText(row, "Text_Name", group.name);
            showNum(row, groupNums_[group.id]);
        };
        groups_.fillChild = [this](Node& row, const Value& kind) {
            ItemIcon::in(getControl(row, "Slot_LeiXing"), kind["icon"].toInt()).setTouchable(false);
            setText(row, "Text_Name", kind["typeName"].text());
            showNum(row, nums_[kind["goods_type"].toInt()]);
        };
        // The counts in nums_ belong to a single group, so they are dropped before another one
        // opens. opened_ has to be set before the counts are asked for, because showNums compares
        // each answer with it.
        groups_.groupOpened = [this](Node&, const Group& group) {
            nums_.clear();
            opened_ = group.id;
            Neter::untilAnswered([&] {
                opened(group.id);
                return this;
            });
        };
        // A group without kinds has no child to touch, so selecting it already asks for everything
        // in it. One with kinds waits for childSelected.
        groups_.groupSelected = [this](Node&, const Group& group) {
            if (group.group.empty()) choose(group.id, MarketConfig::All);
        };
        // The row of a kind doesn't say here which group it stands in, so the group comes from
        // opened_, which groupOpened has set.
        groups_.childSelected = [this](Node&, const Value& kind) { choose(opened_, kind["goods_type"].toInt()); };
        groups_.childClickRepeat = true;  // leads back from what a search has found
        setControlTouch("Button_SouSuo", [this] { UIManager::addPanel(*this, create("market.MarketSearch", Args(isForRequests()))); });
    }

    virtual void choose(int group, int goodsType) = 0;
    virtual void opened(int group) = 0;  // asks how much of each kind there is
    virtual bool isForRequests() const { return true; }

    // Hidden groups are left out, so a position in groups_.data() may differ from that in the
    // table, and showNums and showGroupNum search by id. With isSub at 0 a group gets no kinds,
    // which is what groupSelected tests. Passing 0 as chosen opens nothing from here.
    void showGroups(const Value& groups, const Value& kinds, int chosen) {
        std::vector<Group> all;
        for (const Value& group : groups.items())
            if (const int id = group["groupId"].toInt(); !group["isHide"].toInt())
                all.push_back({id, group["groupName"].text(), group["isSub"].toInt() ? kinds[id].items() : std::vector<Value>()});
        groups_.init(std::move(all), true);
        if (chosen) groups_.chooseGroupAndChild(chosen, 1, true);
    }
    // Clears the panel first, so that a new list replaces the former one instead of lying on top
    // of it.
    void showPanel(std::string_view module, const Args& args) {
        Node& place = getControl("Panel_You");
        place.removeChildren();
        place.add(UIer::create(module, args))->bind({});
    }

    void showNums(int group, const google::protobuf::RepeatedPtrField<msg::MarketCount>& list) {
        // If group 3 is opened and then group 5 before the first answer arrives, opened_ is 5 and
        // the answer for 3 is dropped. Its numbers would otherwise mix with those of 5.
        if (group != opened_) return;
        for (const msg::MarketCount& kind : list) nums_[kind.goods_type()] = kind.num();
        const auto& data = groups_.data();
        const auto open = std::ranges::find(data, group, &Group::id);
        // The test against end() stands before the access, so a group that isn't in the list gives
        // no pass at all. Rows count from 1 while the kinds count from 0: kind 0 is childRow(1). A
        // row may be null and is then skipped, as nums_ keeps its number for fillChild.
        for (size_t i = 0; open != data.end() && i < open->group.size(); ++i)
            if (Node* row = groups_.childRow(static_cast<int>(i) + 1)) showNum(*row, nums_[open->group[i]["goods_type"].toInt()]);
    }
    void showGroupNum(int group, int num) {
        // Stored before the row is looked for, so that fillGroup finds the number if the row is
        // built later.
        groupNums_[group] = num;
        const auto known = std::ranges::find(groups_.data(), group, &Group::id);
        if (known == groups_.data().end()) return;
        if (Node* row = groups_.groupRow(static_cast<int>(known - groups_.data().begin()) + 1)) showNum(*row, num);
    }
    void forgetGroupNums() { groupNums_.clear(); }

private:
    // Zero is written as an empty text, so a kind whose count hasn't come yet looks the same as
    // one with no goods.
    void showNum(Node& row, int num) { setText(row, "Text_Num", num ? std::to_string(num) : ""); }

    GroupList<Group>& groups_;
    // nums_ goes by goods_type and holds the open group only; groupNums_ goes by group id and
    // outlasts the opening of other groups.
    std::map<int, int> nums_, groupNums_;
    int opened_ = 0;
};

class MarketBuy final : public MarketPage {
public:
    // The career's number serves directly as a group id. With a shop in the arguments no group is
    // opened, as the choice would put its own list where the shop's goods belong.
    explicit MarketBuy(const Args& args) {
        const auto* shop = args.find<MarketShop>(1);
        const int career = RoleController::getInstance().roleBaseVo.career;  // whose equipment comes first
        on(EVENT_MARKET_TYPE_NUM, [this](const msg::s11533& d) { showNums(d.group_id(), d.list()); });
        // The request page listens to the same event, so a page that isn't shown must leave it
        // alone.
        on(EVENT_MARKET_SEARCH_ITEM, [this](const std::vector<Value>& found) {
            if (isShown()) showFound(found);
        });
        showGroups(MarketConfig::getMarketCnf()["bigType"], MarketConfig::getMarketCnf()["smallType"], shop ? 0 : career);
        if (shop) showPanel("market.MarketSellList", Args(MarketQuery{.group = career}, *shop));
    }

private:
    void opened(int group) override { market().c11533(group); }
    void choose(int group, int goodsType) override {
        showPanel("market.MarketSellList", Args(MarketQuery{.group = group, .goodsType = goodsType}));
    }
    bool isForRequests() const override { return false; }
    // Needs at least one row, which MarketSearch ensures by offering only names with a match. The
    // first row's group holds for the rest too, since the search keeps no rows of a second group
    // under one name.
    void showFound(const std::vector<Value>& found) {
        showPanel("market.MarketSellList", Args(MarketQuery{.group = found.front()["groupId"].toInt(), .itemBids = bidsOf(found)}));
    }
};

// Purchase requests, or the catalogue from which the player posts one.
class MarketWanted final : public MarketPage {
public:
    MarketWanted() {
        getControl("Button_QieHuan").setVisible(true);
        setControlTouch("Button_QieHuan", [this] { show(!posts_); });
        // An answer can arrive after the switch to the catalogue. Without the test on posts_ the
        // numbers of requests would land on catalogue rows that have the same group id.
        on(EVENT_BUY_MARKET_TYPE_NUM, [this](const msg::s11535& d) {
            if (!posts_) showNums(d.group_id(), d.list());
        });
        on(EVENT_PLAYER_BUY_MARKET_ITEM_IPDATE, [this](const msg::s11540& d) {
            if (!posts_) showGroupNum(d.group_id(), d.num());
        });
        on(EVENT_MARKET_SEARCH_ITEM, [this](const std::vector<Value>& found) {
            if (isShown() && !posts_)
                showPanel("market.BuyMarketSellList", Args(MarketQuery{.group = MarketConfig::AllRequests, .itemBids = bidsOf(found)}));
        });
        // Code 1 means the cached counts may no longer hold, so they are asked for again; other
        // codes leave the page as it is.
        on([this](const msg::s11538& d) {
            if (d.code() == 1) countRequests();
        });
        on([this](const msg::s11539& d) {
            if (d.code() == 1) countRequests();
        });
        show(false);
    }

private:
    // posts_ must change first, because showGroups can open and choose a group at once, and both
    // opened and choose read it. The group numbers are dropped before the rows are rebuilt, or
    // fillGroup would draw those of the other view. The button's title names the view it leads to,
    // not the current one.
    void show(bool posts) {
        posts_ = posts;
        getControl<Button>("Button_QieHuan").setTitle(posts ? "求购列表" : "发布求购");
        forgetGroupNums();
        const Value& table = MarketConfig::getMarketCnf();
        if (posts) return showGroups(table["bigType"], table["smallType"], RoleController::getInstance().roleBaseVo.career);
        showGroups(table["buyBigType"], table["buySmallType"], MarketConfig::AllRequests);
        countRequests();
    }
    // Sends one request per group of the table, hidden ones included. The answer for a hidden
    // group finds no row in showGroupNum and is merely stored.
    void countRequests() {
        if (posts_) return;
        for (const Value& group : MarketConfig::getMarketCnf()["buyBigType"].items()) market().c11540(group["groupId"].toInt());
    }

    // No counts are asked for while posting, so the kinds in the catalogue stay without numbers.
    void opened(int group) override {
        if (!posts_) market().c11535(group);
    }
    void choose(int group, int goodsType) override {
        // MarketRelease takes the kind before the group, the reverse of the order in which choose
        // receives them.
        if (posts_) showPanel("market.MarketRelease", Args(goodsType, group));
        else showPanel("market.BuyMarketSellList", Args(MarketQuery{.group = group, .goodsType = goodsType}));
    }

    bool posts_ = false;
};

// Finds goods by a part of their name, and brings the chosen ones with EVENT_MARKET_SEARCH_ITEM: rows of the catalogue, that of
// the purchase requests or that of the goods on sale.
class MarketSearch final : public UIer {
public:
    explicit MarketSearch(const Args& args) : UIer("ShiChangXiTong.SouSuo"), isForRequests_(args.get<bool>()) {
        setDialog();
        getControl<TextField>("TextField_MingZi").onChange([this] { show(); });
        show();
    }

private:
    // Runs at the start and on each change of the text, building the result anew. found_ is sorted
    // by name, so names separately keeps the order of the table. An empty text finds nothing and
    // shows the hint instead of the whole catalogue. The match is an exact part of the name, so
    // upper and lower case differ.
    void show() {
        const std::string& part = getControl<TextField>("TextField_MingZi").text();
        std::vector<std::string> names;
        found_.clear();
        for (const Value& row : (isForRequests_ ? GetConfig("buyMarketItem") : MarketConfig::getMarketItemCnf()).items()) {
            const std::string& name = row["itemName"].text();
            if (part.empty() || name.find(part) == name.npos) continue;
            auto& rows = found_[name];
            // Added with the first row of a name only, so several rows of one name make a single
            // line in the list.
            if (rows.empty()) names.push_back(name);
            // Rows of one name in groups 2, 2 and 5 leave the first two: the third differs from
            // the front row's group. The pages rely on this when they take the group from the
            // first row.
            if (rows.empty() || rows.front()["groupId"] == row["groupId"]) rows.push_back(row);  // jewellery stands in two groups
        }
        getControl("Text_Wu").setVisible(names.empty());
        setText("Text_Wu", part.empty() ? "输入物品名称的一部分即可查找" : "没有找到相关物品");
        getControl<ListView>("ListView_JieGuo").fill(*row_, names, [this](Node& row, const std::string& name) {
            setText(row, "Text_Name", name);
            setControlTouch(row, [this, name] { choose(found_[name]); });
        });
    }
    // rows refers into found_, which belongs to this dialog, so it is copied before close(). After
    // that only the local copy is used. The request carries just the first bid, while the event
    // brings every row kept for the name.
    void choose(const std::vector<Value>& rows) {
        const std::vector<Value> found = rows;
        market().c11527(isForRequests_, bidsOf(found).front());
        close();
        EventManager::dispatch(EVENT_MARKET_SEARCH_ITEM, found);
    }

    const bool isForRequests_;
    std::map<std::string, std::vector<Value>> found_;  // by name
    const std::unique_ptr<Node> row_ = takeRow("Button_JieGuo");
};

class MarketSystem final : public BaseWindow {
public:
    explicit MarketSystem(const Args& args) : BaseWindow(kMarket, args) {
        // The keys are the tabs' numbers, and showRed uses 2 for the own stall; renumbering means
        // changing both.
        navList = {{1, "market.MarketBuy"}, {2, "market.PlayerSellNewList"}, {3, "market.MarketWanted"}};
        on(EVENT_MAINUI_RED_TIPS, [this](const MainUIRedTips&) { showRed(); });
        showRed();
    }

private:
    void showRed() { setRedPointVisible(2, market().marketRedNum > 0); }
};

// These names are the link between the modules: create and navList look pages up by exactly these
// strings.
WINDOW("market.MarketSystem", MarketSystem)
WINDOW("market.MarketBuy", MarketBuy)
WINDOW("market.MarketWanted", MarketWanted)
WINDOW("market.MarketSearch", MarketSearch)
