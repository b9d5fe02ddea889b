// Plays a decided fight of the single arena: both walk in, strike each other, and the loser falls. Then the server is told,
// whose answer opens the result over it. It is opened with the fight, the challenged opponent and the role's rank.
#include <algorithm>

#include "core/config/GameConfig.h"
#include "core/config/PetConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Player.h"
#include "core/pop/MainUI.h"
#include "core/skill/HurtTextManager.h"
#include "core/skill/SkillHandler.h"
#include "core/system/GlobalManager.h"
#include "core/system/ResPathManager.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/growth/PetController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Clock.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// Runs from the report at the end of the show, not from the opening of the window.
constexpr double kPatience = 5;  // seconds for the server's answer
constexpr float kHead = 72, kZoom = 1.2f;
// The only looks that are put on the figures. make() drops the others, such as wings.
constexpr int kLooks[] = {Look::Mount, Look::Weapon, Look::Cloth, Look::OffHand};

// What make() needs to build a fighter. The own side is filled from the controllers, the rival
// from the message.
struct Side {
    int career = 1;
    Appearances looks;
    int64_t power = 0;
    std::vector<int64_t> losses;
};

}  // namespace

// The outcome is known from the start, and the show only leads up to it. Each figure walks in with
// enter(), strike() plans its blows, and hit() applies them. The winner's last blow or a tap on
// skip leads to end(), then fall(), then report().
class ArenaSingleFight final : public UIer {
public:
    // The opponent and the rank are kept to the end, because report() sends both back to the
    // server.
    explicit ArenaSingleFight(const Args& args)
        : UIer("DianFengJingJi.JingJiZhanDou"), opponent_(args.get<msg::DuelRole>(1)), rank_(args.get<int>(2)) {
        const auto fight = args.get<msg::s13127>();
        // Must be set before the two sides are built, as each picks its list of losses by it.
        isWon_ = fight.result() == 1;
        showOwn(fight);
        showRival(fight);
        enter(own_, 1);
        enter(rival_, -1);
        // The ground rises and sinks by the same 100, so it ends where it began.
        ground_.run(Act::sequence(Act::delay(1.5), Act::moveBy(1, {0, 100}), Act::moveBy(1, {0, -100})));
        showPets(fight.duel_role().pet_bid());
        setControlTouch(skip_, &ArenaSingleFight::skip);
        // Sent when the result window above is removed, so both go together.
        on(EVENT_ARENA_SINGLE_RESULT, &ArenaSingleFight::close);
        // The server has answered, so the window must no longer close by itself and stays under
        // the result.
        on(EVENT_ARENA_SINGLE_END, [this] { TimerTool::remove(closing_); });
    }

private:
    // One side of the fight: its figure, its bar and the health that the bar shows. The direction
    // is where it looks while it walks and stands.
    struct Fighter {
        Fighter(ProgressBar& bar, int direction) : bar(bar), direction(direction) {}
        ProgressBar& bar;
        const int direction;
        Player* figure = nullptr;
        int career = 1;
        int64_t hp = 0, hpMax = 0;
        std::vector<int64_t> losses;  // what each blow takes from it
    };

    // --- The two sides

    void showOwn(const msg::s13127& fight) {
        const RoleController& role = RoleController::getInstance();
        const RoleBaseVo& base = role.roleBaseVo;
        const int64_t power = TopDuelController::getInstance()._arenaPower;
        setText("Text_mingzi1", base.name);
        setText("Text_zhanli1", std::to_string(power));
        GM::showRoleLevImg(base.lev, &getControl<Label>(getControl("Image_lv"), "Text_lv"), &getControl<Image>("Image_lv"));
        showHead("Image_touxiang1", {.career = base.career, .face_id = base.face_id, .rid = base.rid, .srv_id = base.srv_id});
        make(own_, {base.career, role.roleOtherVo.animate, power, lossesOf(fight, isWon_)});
    }
    void showRival(const msg::s13127& fight) {
        const msg::DuelFighter& rival = fight.duel_role();
        setText("Text_mingzi2", rival.name());
        setText("Text_zhanli2", std::to_string(rival.power()));
        GM::showRoleLevImg(rival.lev(), &getControl<Label>(getControl("Image_lv_0"), "Text_lv"), &getControl<Image>("Image_lv_0"));
        showHead("Image_touxiang2", {.career = rival.career(), .face_id = rival.face_id(), .rid = rival.rid(), .srv_id = rival.srvid()});
        Appearances looks;
        // A mount in the list counts only for a rival with a role id above 0; the other looks are
        // taken as they are.
        for (const msg::Show& look : rival.animates())
            if (look.key() != Look::Mount || rival.rid() > 0) looks.push_back({look.key(), look.val()});
        // A rival without a server id has its mount in a separate field. With a role id of 0 the
        // loop above has left out any other, so it does not get two.
        if (rival.srvid().empty()) looks.push_back({Look::Mount, rival.mount_bid()});
        make(rival_, {rival.career(), looks, rival.power(), lossesOf(fight, !isWon_)});
    }
    // The message sorts the losses by outcome, not by side. If the own role has won, it takes
    // win_process and the rival takes lose_process.
    static std::vector<int64_t> lossesOf(const msg::s13127& fight, bool isWinner) {
        const auto& process = isWinner ? fight.win_process() : fight.lose_process();
        return {process.begin(), process.end()};
    }
    void showHead(std::string_view place, RoleHead head) {
        Image& image = getControl<Image>(getControl(place), "Image_touxiang");
        head.imageHead = &image;
        head.career = careerOf(head.career);
        ResPathManager::getRoleHead(head);
        GM::setHeadCircle(&image, kHead);
    }
    // Only two kinds are drawn: 2 stays 2, and any other career becomes 1.
    static int careerOf(int career) { return career == 2 ? 2 : 1; }

    // On the map it is nobody: no badge, no buffs, and no setting that hides players.
    void make(Fighter& fighter, const Side& side) {
        fighter.career = careerOf(side.career);
        // Power serves as health here, and the losses are taken off it.
        fighter.hp = fighter.hpMax = side.power;
        fighter.losses = side.losses;
        auto vo = std::make_shared<PlayerVo>();
        vo->career = fighter.career;
        vo->lev = 100;
        // A mere filler: the figure's own bar is hidden below, and the bars of the window follow
        // Fighter::hp instead.
        vo->hp = vo->hp_max = 1;
        for (const Appearance& look : side.looks)
            if (std::ranges::count(kLooks, look.key)) vo->animate.push_back(look);
        fighter.figure = stage_.make<Player>();
        // The data is moved into the figure, so it must be complete by now.
        fighter.figure->init(std::move(vo));
        fighter.figure->setOnlyShowName(false);
        fighter.figure->setFigureVisible(true);
        fighter.figure->setHPBarVisible(false);
        fighter.figure->setScale(kZoom);
        fighter.figure->setFighting(true);
    }

    // --- The show. `side` is where the middle lies.

    void enter(Fighter& fighter, float side) {
        // On a screen of 960 by 640 the own figure starts at (-480, -320), walks to (-220, -200)
        // and then to (-100, -200). The rival, with side -1, mirrors the x values.
        const Size screen = GetMainUI()->size();
        Player& figure = *fighter.figure;
        figure.setPosition(-side * screen.width / 2, -screen.height / 2);
        figure.setFigureState({ActionType::FStateMove, fighter.direction});
        // The blows begin after one second, when both have met. The moves after that go on during
        // the blows and add up to zero: -50, +100, -50.
        figure.run(Act::sequence(Act::moveTo(0.5, {side * (100 - screen.height / 2), -200}), Act::moveTo(0.5, {-side * 100, -200}),
            Act::call([this, &fighter] { strike(fighter); }), Act::moveBy(0.5, {0, -50}), Act::delay(2), Act::moveBy(1, {0, 100}),
            Act::moveBy(0.5, {0, -50})));
    }

    // True for the own fighter after a win and for the rival after a loss: in the second case both
    // sides of the comparison are false.
    bool isWinner(const Fighter& fighter) const { return (&fighter == &own_) == isWon_; }
    Fighter& otherOf(const Fighter& fighter) { return &fighter == &own_ ? rival_ : own_; }

    void strike(Fighter& fighter) {
        constexpr double kLate = 0.3;  // the loser's blows come after the winner's
        fighter.figure->setFigureState({ActionType::FStateStand, fighter.direction});
        // A fighter lands as many blows as the other has losses.
        const int hits = static_cast<int>(otherOf(fighter).losses.size());
        const double begin = isWinner(fighter) ? 0 : kLate;
        // These are only the swings, about two for each blow that counts, and they take no health.
        // For three blows the winner swings 5 times and the loser 6. The fourth swing, i = 3,
        // comes 1.2 to 1.5 seconds after the start.
        for (int i = 0; i < 2 * hits - isWinner(fighter); ++i)
            TimerTool::addDelay(*blows_, begin + i * Random::between(40, 50) / 100.0, [&fighter, i] {
                // The skill goes round through three variants: career 1 with i = 4 gives 10000 + 1
                // * 100 = 10100.
                SkillHandler::getInstance().executeScript(
                    {.attacker = fighter.figure, .skillBid = fighter.career * 10000 + i % 3 * 100, .showsEffects = false});
            });
        // The blows that count come once a second: the winner's at 0, 1 and 2 seconds, the loser's
        // at 0.3, 1.3 and 2.3.
        for (int i = 0; i < hits; ++i)
            TimerTool::addDelay(*blows_, begin + i, [this, &fighter, i] { hit(fighter, static_cast<size_t>(i)); });
    }

    // The blow is given by fighter, but the loss is read from the target's own list, so number
    // must be below the size of that list.
    void hit(Fighter& fighter, size_t number) {
        Fighter& target = otherOf(fighter);
        const int64_t loss = target.losses[number];
        HurtTextManager::getInstance().showHurtText(
            {.playChange = {{SkillChange::LoseHp, loss}}, .target = target.figure, .attacker = fighter.figure, .parent = &stage_});
        target.hp -= loss;
        // Losses may add up to more than the power, hence the clamp. A power of 0 shows an empty
        // bar instead of dividing by it.
        target.bar.setPercent(
            target.hpMax > 0 ? std::clamp(static_cast<float>(target.hp) * 100 / static_cast<float>(target.hpMax), 0.0f, 100.0f) : 0);
        // Only the winner's last blow ends the show. Blows of the loser that are still due are
        // dropped by end().
        if (isWinner(fighter) && number + 1 == target.losses.size()) end();
    }

    void skip() {
        if (isOver_) return;  // a second tap: somebody falls already
        for (const Fighter* fighter : {&own_, &rival_}) {
            // This also drops the call of strike() that waits in the sequence of enter(), so a
            // skip during the walk starts no blows.
            fighter->figure->stopActions();
            fighter->figure->setFigureState({ActionType::FStateStand, fighter->direction});
        }
        // The timers of the blows belong to this owner, and replacing it cancels those still due.
        blows_ = std::make_unique<Owner>();
        TimerTool::remove(petBlows_);
        end();
    }

    void end() {
        // Both hit() and skip() can lead here. The exchange lets the first one through and turns
        // the others back, so only one fighter falls and one report is sent.
        if (std::exchange(isOver_, true)) return;
        // hit() runs inside a timer that blows_ holds. Waiting for the next turn keeps that owner
        // from being replaced while its own callback is running.
        after(0, [this] {
            skip_.setTouchable(false);
            blows_ = std::make_unique<Owner>();
            for (Node* moving : std::initializer_list<Node*>{own_.figure, rival_.figure, &ground_}) moving->stopActions();
            // From here on only the loser moves; the stop above has ended both walks and the
            // motion of the ground.
            fall(isWon_ ? rival_ : own_);
        });
    }

    void fall(Fighter& loser) {
        // Away from the middle: the own figure is thrown to the left, the rival to the right.
        const float outward = &loser == &own_ ? -1 : 1;
        // Emptied whatever the losses added up to, so that a skipped fight ends with the same
        // picture.
        loser.bar.setPercent(0);
        loser.figure->setFigureState({ActionType::FStateDeath, ActionDir::FDirDownAndLeft, true});
        // Thrown aside for 0.3 seconds, then sinking and fading together for 0.5. The report goes
        // out after 0.8 seconds in all.
        loser.figure->run(Act::sequence(Act::moveBy(0.3, {outward * 80, 0}), Act::together(Act::moveBy(0.5, {0, -200}), Act::fadeOut(0.5)),
            Act::call([this] { report(); })));
    }

    void report() {
        TimerTool::remove(closing_);
        // If the server stays silent, the window closes by itself. Its answer cancels this timer
        // through EVENT_ARENA_SINGLE_END.
        closing_ = after(kPatience, [this] { close(); });
        TopDuelController::getInstance().c13134(rank_, opponent_);
    }

    // --- Their pets, which change nothing. They stand on the ground, and move with it.

    void showPets(int rivalPet) {
        const Value& own = PetConfig::getDataByBid(PetController::getInstance()._petShow);
        // Without an own pet none is shown, not even the rival's, and no pet blows are planned.
        if (!own) return;
        constexpr float kOwnX = -290, kRivalX = 320;
        addPet(own, kOwnX, ActionDir::FDirRight);
        if (const Value& pet = PetConfig::getCompanion(rivalPet)) addPet(pet, kRivalX, ActionDir::FDirLeft);
        // The pets strike after 1 second and again after 2.5. The same timer member holds
        // whichever comes next, so skip() can cancel either with one call.
        petBlows_ = after(1, [this] {
            petsStrike();
            petBlows_ = after(1.5, [this] { petsStrike(); });
        });
    }
    void addPet(const Value& pet, float x, int direction) {
        constexpr float kHeight = 600;
        const int resId = pet["resId"].toInt();
        auto* figure = ground_.make<FrameAnimator>(resId);
        // The place is counted from the middle of the ground. The offset of each picture set is
        // added to the common height.
        figure->setPosition(ground_.size().width / 2 + x, kHeight + SceneObject::sizeOfSet(resId).offsetHeight);
        figure->play({.action = ActionType::FStateStand, .actionDir = direction, .loop = 1});
        pets_.emplace_back(figure, direction);
    }
    // The attack plays once and then falls back to standing. The callback copies the pointer and
    // the direction, because it runs after the loop has ended.
    void petsStrike() {
        for (const auto& [pet, direction] : pets_)
            pet->play({.action = ActionType::FStateAttack1, .actionDir = direction, .loop = 0, .onComplete = [pet, direction] {
                           pet->play({.action = ActionType::FStateStand, .actionDir = direction, .loop = 1});
                       }});
    }

    const msg::DuelRole opponent_;
    const int rank_;
    bool isWon_ = false, isOver_ = false;
    Node &stage_ = getControl("Node_ZhanDou"), &ground_ = getControl("Image_bg"), &skip_ = getControl("Button_1");
    Fighter own_{getControl<ProgressBar>("LoadingBar_1"), ActionDir::FDirRightAndDown},
        rival_{getControl<ProgressBar>("LoadingBar_2"), ActionDir::FDirDownAndLeft};
    std::vector<std::pair<FrameAnimator*, int>> pets_;  // and where they look
    // The delayed swings and hits hang on this object, so a fresh one clears them all at once.
    std::unique_ptr<Owner> blows_ = std::make_unique<Owner>();  // those that are still due
    // Kept apart from blows_: replacing that owner must not touch the wait for the server.
    Timer petBlows_, closing_;
};

WINDOW("arena.ArenaSingleFight", ArenaSingleFight)
