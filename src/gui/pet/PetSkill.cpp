// The skills of all pets, active and passive ones, and what unlocks each.
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/PetConfig.h"
#include "core/config/SkillConfig.h"
#include "core/pop/UIer.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/growth/PetController.h"
#include "engine/base/Format.h"
#include "pet.pb.h"

using namespace GameConfig;

// The cells are built once, in the constructor: a section of active skills, then one of passive
// skills, with an entry for each pet and skill. Afterwards showStates only rewrites the text and
// colour under each cell, so a skill unlocked meanwhile keeps its place until the page is built
// anew. Choosing a cell runs select, which finds the entry by index and rebuilds the details. That
// needs entries_ and the buttons in cells_ to grow in the same order.
class PetSkill final : public UIer {
public:
    PetSkill() : UIer("ChongWuXiTong.ChongWuJiNeng") {
        addSection(SkillRow::Active, 14);
        addSection(SkillRow::Passive, 15);
        showStates();
        // The first focus runs select(0), so the sections must be filled by now.
        cells_.focusOn(0);
        on(EVENT_PET_SKILL_UNLOCK, &PetSkill::showStates);
        on(EVENT_PET_UNLOCKED_LIST, [this] { showStates(); });
        on([this](const msg::s10701&) { showStates(); });
    }

private:
    struct Entry {
        // Points to the row held by SkillConfig; entries without such a row are never made.
        const SkillRow* skill;
        int petBid, stage;
        std::string petName;
        // Null until addSection has put the cell into the list, which then owns it.
        Node* cell = nullptr;
    };
    bool isOpen(const Entry& entry) const { return PetController::getInstance().hasSkill(entry.petBid, entry.skill->bid); }

    void addSection(int type, int title) {
        std::vector<Entry> entries;
        for (const Value& pet : PetConfig::getPetList())
            for (const Value& row : pet["allSkills"].items())
                if (const SkillRow* skill = SkillConfig::getSkillByBid(row.at(0).toInt()); skill && skill->type == type)
                    entries.push_back({skill, pet["bid"].toInt(), row.at(1).toInt(), pet["name"].text()});
        // False sorts before true, so locked skills come first, then lower pet bids, then lower
        // stages. A locked skill of pet 7 stands before an open one of pet 1.
        std::ranges::sort(entries, {}, [this](const Entry& entry) { return std::tuple(isOpen(entry), entry.petBid, entry.stage); });

        auto& list = getControl<ListView>("ListView_4");
        setText(*list.push(header_->clone()), "Text_91", Language::get("roleskill", title));
        Node* row = nullptr;
        for (size_t i = 0; i < entries.size(); ++i) {
            Entry& entry = entries[i];
            // Two cells share a row: even entries open a new one and take pos1, odd ones take
            // pos0. Five entries make three rows, the last half full.
            if (i % 2 == 0) row = list.push(row_->clone());
            entry.cell = getControl(*row, i % 2 ? "pos0" : "pos1").add(cell_->clone());
            getControl<Image>(*entry.cell, "Icon").setPicture(ResPathManager::getSkillIcon(entry.skill->resId));
            setText(*entry.cell, "Name", entry.skill->name);
            cells_.addBtn(*entry.cell);
            // The copy is made after the cell was set, so showStates and select can reach the node
            // through it.
            entries_.push_back(entry);
        }
    }

    void showStates() {
        for (const Entry& entry : entries_) {
            auto& state = getControl<Label>(*entry.cell, "TextJiezhi");
            state.setText(isOpen(entry) ? Language::get("pet", 29) : ::fill(Language::get("pet", 31), entry.petName, entry.stage));
            state.setTextColor(isOpen(entry) ? GREEN : RED);
        }
    }

    void select(int index) {
        const Entry& chosen = entries_.at(static_cast<size_t>(index));
        // The cell tells entries apart even where two pets have the same skill.
        for (const Entry& entry : entries_) getControl(*entry.cell, "Image_xuanzhong").setVisible(entry.cell == chosen.cell);
        const SkillRow& skill = *chosen.skill;
        setText("TextName", skill.name);
        getControl<Image>("Image_3").setPicture(ResPathManager::getSkillIcon(skill.resId));
        // The cooldown is kept in thousandths of a second: 1500 is shown as 1.5.
        setText("Text_ShiJian", ::fill(Language::get("roleskill", 3), fmt::format("{}", skill.cd / 1000.0)));
        auto& list = getControl<ListView>("ListView_Xia");
        list.clear();
        const auto add = [&list](const std::string& markup, Color color) {
            // Empty descriptions add no blank line, and the list's width makes longer ones wrap.
            if (!markup.empty()) list.push(std::make_unique<RichText>(markup, 20, color))->setWidth(list.size().width);
        };
        add(skill.descNormal, DEFAULT);
        add(skill.desc, DEFAULT);
        add(::fill(Language::get("pet", 23), chosen.petName, chosen.stage), isOpen(chosen) ? GREEN : RED);
    }

    const std::unique_ptr<Node> header_ = takeRow("Panel_list"), row_ = takeRow("Panel_4"), cell_ = takeRow<Button>("Image_skillbtn");
    std::vector<Entry> entries_;
    Tabber cells_{this, &PetSkill::select, true};
};

WINDOW("pet.PetSkill", PetSkill)
