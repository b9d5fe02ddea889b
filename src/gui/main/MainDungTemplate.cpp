// What a dungeon is about, on the left side of the main screen: its goal, the kills so far, bonuses and hints. The dungeon's row
// says which lines there are; the server fills them while the run goes on.
#include "core/config/ChapterConfig.h"
#include "core/config/DungConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ObjectsConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/MainEvents.h"
#include "core/pop/SceneExit.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "gui/dungeon/BuffRates.h"

namespace {

// Turns the sideShow field of a dungeon's row into the lines of a side panel and fills them from
// EVENT_DUNG_SIDE_INFO. make checks the row and picks the layout, the constructor builds a Line
// for each entry, and onDungSideUpdate finds the Line for a change and writes what Line::text
// returns. The Text layout holds several numbered lines, the Chapter layout a single one together
// with an icon.
enum TemplateType { Text = 0, Chapter = 1 };
// In the order of TemplateType, whose value is the index here.
constexpr const char* kLayouts[] = {"CommonUI.ZuoCeLan1", "CommonUI.ZuoCeLan2"};
constexpr int kLinesInBar = 3;
constexpr int kShine = 4103;  // an effect

namespace TemplateShowType {
// These numbers stand in the dungeon's rows, so a name must keep its value. 13 has no name here; a
// line with it shows Err-S-13.
constexpr int Monster = 1, Elem = 2, Assets = 3, MonsterNum = 4, Chapter = 5, Inspire = 6, Exp = 7, Team = 8, Score = 9, Wave = 10,
              MonsterType = 11, Text = 12, MoreText = 14, WaveMonsterAll = 15, FloorText = 16, FloorMon = 17, Diffcult = 18;
}

template <class Row> std::string nameOf(int bid) {
    const Row* row = ObjectsConfig::getConfigByBid<Row>(bid);
    // An object missing from the table shows its number instead of a name.
    return row ? row->name : std::to_string(bid);
}

// A line of the dungeon's row: {its number, a TemplateShowType, arguments, pattern}.
struct Line {
    explicit Line(const Value& row) : number(row.at(0).toInt()), type(row.at(1).toInt()), args(row.at(2)), pattern(row.at(3)) {}
    std::optional<std::string> text(const std::vector<int64_t>& values) const;  // nothing where they name an entry that the row lacks
    int number, type;
    Value args, pattern;
};

// Takes the pattern and puts names and numbers in place of %s, <cur>, <max> and <mon>. The type
// decides what args and the server's values mean. Wrong arguments give a text beginning with Err
// on the screen, while an empty result tells the caller to leave the label alone.
std::optional<std::string> Line::text(const std::vector<int64_t>& values) const {
    namespace Type = TemplateShowType;
    // Values that the server leaves out count as 0.
    const auto value = [&](size_t at) { return at < values.size() ? values[at] : 0; };
    // A value of 3 means place 2. A value of 0 becomes the largest size_t, far behind the end of a
    // list.
    const auto first = static_cast<size_t>(value(0) - 1);  // of lists, which count from 1
    const Value& line = pattern.isList() ? pattern.at(first) : pattern;
    if (!line) return {};
    std::string text = line.text();
    const auto put = [&text](std::string_view place, const std::string& what) {
        // Goes on behind the inserted text, so a name that itself contains the placeholder cannot
        // keep the loop running for ever.
        for (size_t at = 0; (at = text.find(place, at)) != text.npos; at += what.size()) text.replace(at, place.size(), what);
    };
    const auto wrong = [&](std::string_view what) { return fmt::format("Err-{}-{}", what, args.size()); };
    // An empty name leaves a %s in the pattern as it is, and a missing limit leaves <max>.
    const auto count = [&](const std::string& name, const Value& most) {
        if (!name.empty()) put("%s", name);
        put("<cur>", std::to_string(value(0)));
        if (most) put("<max>", most.toText());
    };
    switch (type) {
        case Type::Monster:
        case Type::Elem: {
            const bool isMonster = type == Type::Monster;
            if (args.size() != 2) return wrong(isMonster ? "Mon-3" : "Elem-3");
            const int bid = args.at(0).toInt();
            count(isMonster ? nameOf<MonsterRow>(bid) : nameOf<ElemRow>(bid), args.at(1));
            break;
        }
        case Type::Assets: {
            const int code = args.at(0).toInt();
            const std::string name = GameConfig::MoneyCodeMap(code).name;
            if (name.empty()) return fmt::format("Err-Assets-{}", code);
            put("%s", name);
            // Only the money with code 1 is shortened; other amounts are written out.
            put("<cur>", code == 1 ? getShortNum(value(0)) : std::to_string(value(0)));
            break;
        }
        case Type::Chapter: {
            if (args.size() != 3) return wrong("Chapter");
            put("%s", ChapterConfig::getChapterInfoByIndex(args.at(0).toInt(), args.at(1).toInt())["titleTask"].text("Err-Chapter-Unknow"));
            put("<mon>", nameOf<MonsterRow>(args.at(2).toInt()));
            break;
        }
        case Type::MonsterType: {
            if (args.size() != 2) return wrong("MonType");
            const std::string name = GameConfig::MonType(args.at(0).toInt());
            count(name.empty() ? args.at(0).toText() : name, args.at(1));
            break;
        }
        case Type::MonsterNum: count("", args.at(1)); break;
        case Type::Score:
        case Type::Wave: count("", args.at(0)); break;
        // This rate and the next come from the buffs and not from the server's values, but the
        // text is renewed only when a change for the line arrives.
        case Type::Inspire: put("<cur>", fmt::format("{}%", rateOfBuffs(BuffRow::Inspiration))); break;
        case Type::Exp: put("<cur>", fmt::format("{}%", rateOfBuffs(BuffRow::Experience))); break;
        case Type::Team: put("<cur>", fmt::format("{}%", value(0))); break;
        // The first value is the wave, the second the kills: with 3 and 5 the entry at place 2 is
        // used, <cur> becomes 5 and <max> the fourth field of that entry. Waves up to 10 are
        // written by CharNum, 11 and above in digits. The third field serves as the name when the
        // monster is not in the table.
        case Type::WaveMonsterAll: {
            const Value& wave = args.at(first);
            if (!wave) return {};
            const MonsterRow* monster = ObjectsConfig::getConfigByBid<MonsterRow>(wave.at(1).toInt());
            put("<mon>", monster ? monster->name : wave.at(2).text());
            put("<cur>", std::to_string(value(1)));
            put("<max>", wave.at(3).toText());
            put("%s", value(0) <= 10 ? GameConfig::CharNum(static_cast<int>(value(0))) : std::to_string(value(0)));
            break;
        }
        case Type::FloorMon: {
            const Value& floor = args.at(first);
            if (!floor) return {};
            // A 0 in the second field means that the pattern is shown unchanged.
            if (!floor.at(1).toInt()) break;
            put("%s", nameOf<MonsterRow>(floor.at(2).toInt()));
            put("<cur>", std::to_string(value(1)));
            put("<max>", floor.at(3).toText());
            break;
        }
        case Type::Diffcult: {
            constexpr const char* names[] = {"变态", "极难", "困难", "普通", "普通"};
            // Counted from 1, the hardest first; 4 and 5 have the same name. 0 and numbers above 5
            // give no text.
            if (first >= std::size(names)) return {};
            put("%s", names[first]);
            break;
        }
        case Type::Text:
        case Type::MoreText:
        case Type::FloorText: break;
        default: return fmt::format("Err-S-{}", type);
    }
    return text;
}

}  // namespace

class MainDungTemplate final : public UIer {
public:
    // Returns no window if the row cannot be shown, and logs the reason. The tests build on each
    // other: first the row, then the field, its size, and its kind.
    static std::unique_ptr<UIer> make(const Args& args) {
        const auto run = args.get<DungeonRun>();
        const Value& shows = run.config["sideShow"];
        // The default -1 keeps a missing kind apart from Text, which is 0.
        const int kind = shows.at(0).toInt(-1);
        if (!run.config) Logger::debug("副本配置参数不能为nil");
        else if (!shows) Logger::debug("副本配置sideShow字段不能为nil", run.config["bid"].toInt());
        else if (shows.size() != 2) Logger::debug("副本配置sideShow字段格式错误", run.config["bid"].toInt());
        else if (kind != Text && kind != Chapter) Logger::debug("未支持的模板类型", kind);
        else return std::make_unique<MainDungTemplate>(run, kind);
        return nullptr;
    }

    // kind is used as an index without a test, so it must be one that make has let through.
    MainDungTemplate(const DungeonRun& run, int kind) : UIer(kLayouts[kind]), isChapter_(kind == Chapter) {
        const Value& lines = run.config["sideShow"].at(1);
        for (const Value& line : lines.items()) lines_.emplace_back(line);
        setVisible(!lines_.empty());
        setText("Text_title", isChapter_ ? run.config["name"].text() : DungConfig::getFloorName(run.config, run.floor));
        // The second bar is needed only if a line has a number above 3.
        if (isChapter_) showChapter();
        else getControl("bar2").setVisible(std::ranges::any_of(lines_, [](const Line& line) { return line.number > kLinesInBar; }));
        on(EVENT_DUNG_SIDE_INFO, &MainDungTemplate::onDungSideUpdate);
    }

private:
    void onDungSideUpdate(const std::vector<DungeonLine>& changes) {
        if (isChapter_) {  // has one line, whatever its number
            if (!changes.empty() && !lines_.empty()) fill(1, lines_[0], changes[0]);
            return;
        }
        for (const DungeonLine& change : changes) {
            // Matched by the line's number and not by its place in the row; a number without a
            // line is logged and passed over.
            const auto line = std::ranges::find(lines_, change.line, &Line::number);
            if (line == lines_.end()) Logger::debug("服务端数据与客户端配置不匹配", change.line);
            else fill(change.line, *line, change);
        }
    }
    void fill(int place, const Line& line, const DungeonLine& change) {
        if (const auto text = line.text(change.val)) getControl<RichText>(fmt::format("Text_Hang{}", place)).setText(*text);
    }

    // The chapter, and on a touch the skill that it teaches. It shines once.
    void showChapter() {
        // Clearing the lines also makes onDungSideUpdate ignore later changes, so a row that does
        // not fit gets no text.
        if (lines_.empty() || lines_[0].type != TemplateShowType::Chapter || lines_[0].args.size() != 3) return lines_.clear();
        const Value& args = lines_[0].args;
        const Value& chapter = ChapterConfig::getChapterInfoByIndex(args.at(0).toInt(), args.at(1).toInt());
        if (!chapter) return;
        auto& icon = getControl<Image>("Image_jiezhi");
        icon.setPicture(ResPathManager::getChapterIcon(chapter["icon"].text()));
        // The skill depends on the role's career; with 0 the icon takes no touch.
        if (const int bid = ChapterConfig::getSkill(chapter, RoleController::getInstance().roleBaseVo.career))
            setControlTouch(icon, [bid] { UIManager::addTipLayer(create("newSkill.NewSkillTips", Args(bid))); });
        after(0, [&icon] {
            auto* shine = icon.add(FrameAnimator::create(kShine), -1);
            shine->setScale(1.2f);
            shine->bind({});
            shine->play({.loop = 0, .removeSelf = true});
            // The icon grows to 1.3 and returns to its size within 0.6 seconds, and the effect,
            // being its child, moves with it.
            icon.run(Act::sequence(Act::scaleTo(0.3, 1.3f), Act::scaleTo(0.3, 1)));
        });
    }

    bool isChapter_;
    std::vector<Line> lines_;
};

WINDOW("main.MainDungTemplate", MainDungTemplate)
