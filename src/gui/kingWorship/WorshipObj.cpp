// The statue of a guild's leader on the map of the worship. A touch selects it; what the player brings then flies there.
#include "core/figure/DrawObject.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Role.h"
#include "core/pop/UIer.h"
#include "core/role/RoleModelUtil.h"
#include "core/scene/map/GameMap.h"
#include "core/system/Language.h"
#include "ctrl/guild/KingWorshipController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

namespace {

// The statue is built once from the role passed to it: base, figure and lines of text. From then
// on it reacts to events. A touch hands the leader to the controller, and the selection event lets
// a statue compare itself with the choice and show or hide its marker. A gift event makes the
// selected statue run fly and then count. When the worship ends, the statue removes itself.
constexpr Size kSize{200, 300};
constexpr float kMiddle = kSize.width / 2, kText = 180, kLine = 25;
constexpr float kStands = 80, kFeet = 215;  // the foot of the figure, and how far that is below its middle
constexpr int kHalo = 8602, kRing = 8603;  // effects
constexpr int kThrown = 10;  // lies over the map's figures

}  // namespace

class WorshipObj final : public UIer {
public:
    explicit WorshipObj(const Args& args) : leader_(args.get<msg::WorshipRole>()) {
        setSize(kSize);
        setAnchor(0.5F, 0);
        play(kHalo, 170);
        auto* base = make<Image>("UIImages/wangzhemobai_taizi.png");
        base->setSize(190, 120);
        base->setPosition(kMiddle, 62);
        auto* figure = add(RoleModelUtil::getBigModelByAnimates(leader_.career(), KingWorshipController::looksOf(leader_)));
        const float scale = leader_.seq() == 1 ? 0.6F : 0.5F;
        figure->setScale(scale);
        // The position is that of the figure's middle, so the distance to the feet is scaled along
        // with it. Scale 0.6 gives 80 + 129 = 209 and 0.5 gives 187.5; the feet stand at 80 in
        // both cases.
        figure->setPosition(kMiddle, kStands + scale * kFeet);
        write(fill(Language::get("kingWorship", 1), leader_.seq()));
        // The server is named only when the worship is not local. Without this line the following
        // ones move up by one place.
        if (!worship_.isLocal()) write(escapeMarkup(KingWorshipController::serverName(leader_.head_srv_id())));
        write(fill(Language::get("kingWorship", 2), escapeMarkup(leader_.guild_name())));
        write(escapeMarkup(leader_.head_name()));
        // Kept, because this line alone is rewritten later. The handler below relies on it being
        // set.
        manifesto_ = write(escapeMarkup(leader_.manifesto()));
        // Hands over the own copy of the leader, including a manifesto that has changed since the
        // statue was built.
        onTap([this] { worship_.setSelectedData(leader_); });
        on(WORSHIP_HAVE_SELECTED, &WorshipObj::mark);
        // The event tells only the kind of the gift, not who received it; the statue that is
        // selected takes it as its own.
        on(WORSHIP_TIMES_UPDATE, [this](const int& gift) {
            if (isSelected()) fly(gift == KingWorshipController::Flower);
        });
        on(WORSHIP_MANIFESTO_UPDATE, [this](const msg::s14005& d) {
            if (d.rid() != leader_.head_rid() || d.srv_id() != leader_.head_srv_id()) return;
            // The copy is updated along with the visible text, because a later touch passes
            // leader_ on as the selection.
            leader_.set_manifesto(d.manifesto());
            manifesto_->setText(escapeMarkup(d.manifesto()));
        });
        on(WORSHIP_ACT_ENDED, [this] { removeFromParent(); });
    }

private:
    bool isSelected() const { return worship_.isSelected(leader_.head_rid(), leader_.head_srv_id()); }

    // Adds the effect to the statue itself and returns it, so that the caller can move it
    // elsewhere, as mark does with the ring.
    FrameAnimator* play(int effect, float height) {
        auto* animation = add(FrameAnimator::create(effect));
        animation->setPosition(kMiddle, height);
        animation->play({.loop = 1});
        return animation;
    }

    // Puts a line of markup below the ones already written. The order of the calls is thus the
    // order on screen: 180, 155, 130 and so on, with the manifesto at 80 when the server is named
    // and at 105 when not. Plain names have to be escaped by the caller.
    RichText* write(const std::string& markup) {
        auto* line = make<RichText>("", 20);
        TextStyle style = line->defaults();
        style.outline = 2;
        line->setDefaults(style);
        line->setText(markup);
        line->setAnchor(0.5F, 0.5F);
        line->setPosition(kMiddle, kText - kLine * static_cast<float>(lines_++));
        return line;
    }

    // The marker is built at the first selection and afterwards only shown or hidden, so a statue
    // that is never chosen does without one.
    void mark() {
        if (!marker_ && isSelected()) {
            marker_ = add(std::make_unique<Node>(kSize), -1);  // the ring lies around the base
            marker_->make<Image>("UIImages/wangzhemobai_tubiao_mubiao.png")->setPosition(kMiddle, kSize.height + 30);
            auto* text = marker_->make<Label>(Language::get("kingWorship", 19), 22, Color{255, 220, 154, 255});
            text->setOutline(2);
            text->setPosition(kMiddle, kSize.height + 74);
            // The ring starts as a child of the statue and is moved into the marker, so that
            // hiding the marker hides the ring as well.
            play(kRing, 0)->moveTo(*marker_, -1);
        }
        if (marker_) marker_->setVisible(isSelected());
    }

    // From the own role to the statue, where a number rises.
    void fly(bool isFlower) {
        GameMap* map = GetMap();
        const Role* role = GetRole();
        // Without a map or an own role there is no start for the flight, and the gift is left out,
        // number included.
        if (!map || !role) return;
        auto gift = std::make_unique<Image>(isFlower ? "UIImages/common_mobai_hua.png" : "UIImages/common_mobai_choujidan.png");
        gift->setPosition(role->position() + Vec2{0, 80});
        // The image belongs to the map and can outlast the statue during its half second of
        // flight, hence the weak reference. It removes itself after the call, even if the statue
        // is gone.
        gift->run(Act::sequence(Act::moveTo(0.5, position() + Vec2{30, 150}), Act::call([self = Weak(this), isFlower] {
            if (self) self->count(isFlower);
        }),
            Act::remove()));
        map->addElement(std::move(gift), kThrown);
    }
    // Called at the end of the flight. The number rises by 60 within 0.6 seconds and then removes
    // itself, so several can be on their way at once.
    void count(bool isFlower) {
        auto* number = make<Label>(isFlower ? "+520" : "-250");
        number->setStyle({.size = 30, .font = isFlower ? "font/fight_pet.fnt" : "font/fight_attacked.fnt"});
        number->setScale(1.5F);
        number->setPosition(kMiddle, 200);
        number->run(Act::sequence(Act::moveBy(0.6, {0, 60}), Act::remove()));
    }

    KingWorshipController& worship_ = KingWorshipController::getInstance();
    msg::WorshipRole leader_;
    int lines_ = 0;
    RichText* manifesto_;
    Weak<Node> marker_;
};

WINDOW("kingWorship.WorshipObj", WorshipObj)
