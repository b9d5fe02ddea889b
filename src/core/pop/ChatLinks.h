// What the lines of the chat consist of: text, moving faces and links. Whoever shows a line gives it to a RichText as markup,
// with hrefFunc for its links:
//
//     auto* text = make<RichText>(ChatLinks::getMsgHtmlStr(line.msg()));
//     text->onLink(ChatLinks::hrefFunc);
//
// A feature tells what a tap on a link of its own kinds does (GameConfig::ChatEvent), in its constructor:
//
//     ChatLinks::define(*this, ChatEvent::teamrequest, [this](const ChatLink& link) { c11203(link.number(0), link.text(1), 1, link.number(2)); });
//
// and writes one into a text of the game: ChatLinks::link(ChatEvent::openui, {"15"}, "前往参与"). Others send parts.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "chat.pb.h"
#include "core/config/GameConfig.h"
#include "engine/base/Owner.h"

using ChatParts = google::protobuf::RepeatedPtrField<msg::ChatPart>;

// The fields of a link, counted from 0. They may come from another player: expect anything.
struct ChatLink {
    std::vector<std::string> fields;
    const std::string& text(size_t at) const;  // "" for one that is missing
    int64_t number(size_t at) const;  // 0
    std::vector<int> numbers(size_t at) const;  // of a list: "[7,9,]"
};

class ChatLinks {
public:
    static constexpr const char* kColor = "F0FAFF";
    static constexpr int kFontSize = 21;

    // The markup of a line. `color`: of what has none of its own.
    static std::string getMsgHtmlStr(const ChatParts& msg, std::string_view color = kColor, int fontSize = kFontSize);
    // Of a text that is markup already, such as the server's own lines.
    static std::string getMsgHtmlStr(std::string_view markup, std::string_view color = kColor, int fontSize = kFontSize);
    static std::string plainText(const ChatParts& msg);
    static std::string link(int kind, const std::vector<std::string>& fields, std::string_view text, std::string_view color = kColor);

    static void hrefFunc(const std::string& href);  // as if it were tapped
    using Action = std::function<void(const ChatLink& link)>;
    static void define(const Owner& owner, int kind, Action action);

    static const msg::ChatPart* find(const ChatParts& msg, int kind);  // the first part of that kind that has all it needs
    static bool isRedPack(const ChatParts& msg) { return find(msg, GameConfig::ChatEvent::factionRedPack); }
};
