// An NPC that offers several things: a button for each window that it opens.
#include "core/config/ObjectsConfig.h"
#include "core/config/TaskConfig.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"

// Looks up the NPC by its second argument, keeps the buttons that open a window the player may
// open now, and fills a list with them; a tap closes this window before loading the chosen one.
class NpcFunction final : public UIer {
public:
    explicit NpcFunction(const Args& args) : UIer("RenWuXiTong.NpcGongNeng"), row_(takeRow("Btn_GongNeng")) {
        setLayerType(LT_DIALOG);
        const NpcRow* npc = ObjectsConfig::getConfigByBid<NpcRow>(args.get<int>(1));
        if (!npc) return;
        setText("Text_Title", npc->name);
        getControl<RichText>("Text_NeiRong").setText(npc->talk);
        // A copy, so that the filter leaves the configuration untouched.
        auto buttons = npc->buttons;
        std::erase_if(
            buttons, [](const NpcRow::Button& button) { return button.type != kWindow || !TaskConfig::checkCanOpenNpc(button.ext); });
        getControl<ListView>("ListView_GongNeng").fill(*row_, buttons, [this](Node& row, const NpcRow::Button& button) {
            setText(row, "Text_Name", GetConfig("ui")["popup"][button.ext]["title"].text("打开"));
            // The id is copied because buttons ends with the constructor, while the handler lives
            // on in its row.
            setControlTouch(row, [this, uiId = button.ext] {
                close();
                UIManager::loadUILayer(uiId);
            });
        });
    }

private:
    static constexpr int kWindow = 1;  // NpcRow::Button::type
    std::unique_ptr<Node> row_;
};

WINDOW("task.NpcFunction", NpcFunction)
