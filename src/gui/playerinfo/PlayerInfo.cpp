// Another player: what it is, how it looks, and what it wears.
#include "controls/ItemIcon.h"
#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/PlayerActions.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "engine/node/Stage.h"
#include "gui/common/RoleFigure.h"
#include "role.pb.h"

namespace Look = GameConfig::Look;

namespace {

// Shows another player from a single message that is copied into info_ on opening and not
// requested again. The constructor wires the buttons and then fills the words, looks and equipment
// once. Only the friendship caption is written again, because the friend list can change while the
// window is open. The windows and actions reached from here get their data from the same copy,
// either whole or cut down by player().
constexpr int kUi = 441, kFlowers = 200, kFriends = 507;
constexpr int kFairyPos = 10, kHeartLockPos = 11, kHeartLock = 23351, kHeartLockTips = 24301;
// The looks handed to the figure. The rank title among them also decides between the title's text
// and its picture.
constexpr int kModelLooks[] = {Look::Weapon, Look::Cloth, Look::OffHand, Look::Wing, Look::Talisman, Look::RankTitle};
constexpr int kInFront = 9999;

std::string orNone(const std::string& text) { return text.empty() ? Language::get("common", 14) : text; }

}  // namespace

class PlayerInfo final : public UIer {
public:
    explicit PlayerInfo(const Args& args) : UIer("LiaoTianXiTong.ChaKanXinXi"), info_(args.get<msg::PlayerInfo>()) {
        setControlTouch("Button_14", &PlayerInfo::showLargeHead);
        setControlTouch("Image_TouXiang", &PlayerInfo::showLargeHead);
        setControlTouch("Btn_ZhuHun", &PlayerInfo::talkOrBefriend);
        setControlOpen("Btn_PeiYang", kFlowers, Args(player()));
        // The comparison gets the whole message, not just player(), because it also needs the
        // total and both power lists.
        setControlTouch(
            "Btn_DuiBi", [this] { UIManager::addTipLayer(create("playerinfo.ComparePower", Args(info_)), GameConfig::UILevel::UI_POP); });
        on(EVENT_FRIEND_LIST_UPDATE, &PlayerInfo::showFriendship);
        showWords();
        showLooks();
        showEquipment();
        showFriendship();
    }

private:
    // Cuts the message down to what the flower, chat and friend actions are given. A player is
    // identified by rid and srv_id together.
    OtherPlayer player() const {
        return {.rid = info_.rid(),
            .srv_id = info_.srv_id(),
            .name = info_.name(),
            .lev = info_.lev(),
            .career = info_.career(),
            .face_id = info_.face_id()};
    }
    // Without a friends service nobody counts as a friend, so the button then offers the request
    // instead of the talk.
    bool isFriend() const {
        const auto* friends = FriendsService::get();
        return friends && friends->isFriend(info_.rid(), info_.srv_id());
    }
    void showFriendship() { setText(getControl("Btn_ZhuHun"), "Text", Language::get("friend", isFriend() ? 12 : 13)); }
    // Friendship is looked up again at the tap, so the action follows the list as it is then, not
    // the caption.
    void talkOrBefriend() {
        if (isFriend()) UIManager::loadUILayer(kFriends, Tag{1}, player());
        else PlayerActions::run(PlayerActions::add_friend, player());
    }

    void showWords() {
        setText("Text_Name", info_.name());
        setText("FntFightNum", std::to_string(info_.power()));
        RoleController::showRoleLev(&getControl<Label>("Text_Lv1"), info_.lev());
        setText("Text_Sex1", CareerConfig::getCareerName(info_.career(), info_.career_sub()));
        setText("Text_Guild1", orNone(info_.guild_name()));
        setText("Text_Marry1", orNone(info_.marry_name()));
        setText("BitmapFontLabel_1", std::to_string(info_.vip_lv()));
    }

    // Serves the small portrait and the large one alike; only the target image differs.
    void showHead(Image& image) {
        ResPathManager::getRoleHead(
            {.career = info_.career(), .face_id = info_.face_id(), .rid = info_.rid(), .srv_id = info_.srv_id(), .imageHead = &image});
    }
    void showLargeHead() {
        auto layer = std::make_unique<Panel>(Stage::size());
        layer->setBackground({0, 0, 0, 220});
        auto* head = layer->make<Image>("", Size{360, 360});
        head->bind({});
        showHead(*head);
        layer->setAnchor(.5f, .5f);
        // The handler keeps a plain pointer because the layer is moved away below. It stays valid,
        // as the handler belongs to that very layer. Only the beginning of a touch closes it, so
        // the later phases of the same touch don't remove it again.
        layer->onTouch([shown = layer.get()](const Touch& touch) {
            if (touch.phase == Touch::Begin) shown->removeFromParent();
        });
        layer->setTouchable(true);
        UIManager::addTipLayer(std::move(layer), kInFront);
    }

    void showLooks() {
        showHead(getControl<Image>("Image_Head"));
        Appearances looks;
        // Each key gets an entry, with 0 for a look the player doesn't have, so the rank title can
        // be looked up below whether it is worn or not.
        for (int key : kModelLooks) {
            const auto worn = std::ranges::find(info_.animates(), key, &msg::Show::key);
            looks.push_back({key, worn == info_.animates().end() ? 0 : worn->val()});
        }
        // With 0 the text stands in place of the picture, and no icon is looked up.
        const int touxian = static_cast<int>(appearanceOf(looks, Look::RankTitle));
        getControl("Text_Title1").setVisible(touxian == 0);
        getControl("Image_Title1").setVisible(touxian != 0);
        if (touxian) getControl<Image>("Image_Title1").setPicture(ResPathManager::getTouXianIcon(touxian));

        auto* model = getControl("Panel_RenWu").add(RoleModelUtil::getBigModelByAnimates(info_.career(), looks));
        model->bind({});
    }

    void showEquipment() {
        const auto slots = equipSlots(*this);
        // Puts an item into the slot of its position and returns the icon, or null if the window
        // has no such slot, in which case the callers attach no tip. The item may be a full
        // BagItem or just an item number.
        const auto show = [&](int pos, const auto& item) -> ItemIcon* {
            const auto slot = slots.find(pos);
            return slot == slots.end() ? nullptr : &ItemIcon::in(*slot->second, item);
        };
        ItemOwner owner{.rid = info_.rid(), .srv_id = info_.srv_id(), .roleLv = info_.lev(), .vipLev = info_.vip_lv()};
        // The list is completed before the second loop, because each tip is given the owner with
        // all pieces. Adding to it while its items are being referred to could also leave those
        // references dangling.
        for (const msg::BagItem& item : info_.eqms()) owner.equipList.push_back(BagItem::of(item));
        for (const BagItem& item : owner.equipList)
            if (auto* icon = show(item.pos, item))
                icon->setItemTipEx(
                    kUi, item, {.compare = true}, {.eqm_bscore = item.eqm_bscore, .total_score = item.total_score, .owner = owner});
        // The fairy isn't among the equipment: the message gives only its number, and the table
        // turns that into an item. With 0 the slot is left alone.
        if (info_.fairy() > 0)
            if (auto* icon = show(kFairyPos, GetConfig("fairy")["data"][info_.fairy()]["itemBid"].toInt())) icon->setItemTipEx(0);
        // An active locket is always drawn as the same item; what is particular to this player
        // goes into the tip as the extra data.
        if (info_.heart_locket().is_active() == 1)
            if (auto* icon = show(kHeartLockPos, kHeartLock)) icon->setItemTipEx(kHeartLockTips, {}, {}, {.more = info_.heart_locket()});
    }

    const msg::PlayerInfo info_;
};

WINDOW("playerinfo.PlayerInfo", PlayerInfo)
