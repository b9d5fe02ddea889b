/*
 * Keeps the roles of all accounts in one list, reads them from a JSON file at the start and writes
 * the whole list back on saving. Lookups go through the list and hand out pointers into it, so a
 * caller changes the kept role itself and must then call save() to keep the change. A new name is
 * meant to pass refusal() before add(), which doesn't check it.
 */
#include "practice/server/Accounts.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/base/Value.h"
#include "practice/server/States.h"

Accounts::Accounts(std::string file) : file_(std::move(file)) {
    if (!file_.empty()) readKept(file_, [this](const std::string& text) { return read(text); });
}

// The entries keep the order of the file, which add() relies on: it takes the next id from the
// last one.
bool Accounts::read(const std::string& text) {
    std::string error;
    const Value all = Value::parseJson(text, &error);
    for (const Value& one : all.items()) {
        Entry& entry = entries_.emplace_back();
        entry.account = one["account"].text();
        entry.role.set_rid(one["rid"].toInt64());
        entry.role.set_srv_id(one["srv_id"].text());
        entry.role.set_name(one["name"].text());
        entry.role.set_sex(one["sex"].toInt());
        entry.role.set_career(one["career"].toInt());
        entry.role.set_lev(one["lev"].toInt());
        entry.role.set_realm(one["realm"].toInt());
        entry.role.set_reg_time(one["reg_time"].toInt64());
    }
    return bool(all);
}

void Accounts::save() const {
    if (file_.empty()) return;
    std::vector<Value> all;
    // The keys have to match those in read(), or a field is lost at the next start.
    for (const auto& [account, role] : entries_)
        all.push_back(Value::map({{"account", account}, {"rid", role.rid()}, {"srv_id", role.srv_id()}, {"name", role.name()},
            {"sex", role.sex()}, {"career", role.career()}, {"lev", role.lev()}, {"realm", role.realm()}, {"reg_time", role.reg_time()}}));
    writeKept(file_, Value::list(std::move(all)).toJson());
}

// The pointers stay good when roles are added later, since a deque doesn't move its elements when
// it grows at the end.
std::vector<msg::LoginRole*> Accounts::roles(std::string_view account, std::string_view server) {
    std::vector<msg::LoginRole*> found;
    for (Entry& entry : entries_)
        if (entry.account == account && entry.role.srv_id() == server) found.push_back(&entry.role);
    return found;
}

msg::LoginRole* Accounts::find(std::string_view account, std::string_view server, int64_t rid) {
    for (msg::LoginRole* role : roles(account, server))
        if (role->rid() == rid) return role;
    return nullptr;
}

const msg::LoginRole* Accounts::find(int64_t rid) const {
    const auto found = std::ranges::find(entries_, rid, [](const Entry& entry) { return entry.role.rid(); });
    return found == entries_.end() ? nullptr : &found->role;
}

// The first rule broken gives the reason, so the player hears of one at a time.
std::string Accounts::refusal(std::string_view server, std::string_view name) const {
    // Names are words: Chinese characters, letters and digits.
    const auto isFit = [](char32_t c) {
        // The two upper ranges hold Chinese characters: the common ones with their first
        // extension, and the rarer ones beyond 0x20000.
        return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= 0x3400 && c <= 0x9fff) ||
            (c >= 0x20000 && c <= 0x3ffff);
    };
    const std::u32string characters = toCharacters(name);
    if (characters.empty()) return "仙友，请先为自己取个名号！";
    // Counts characters, not bytes: seven common Chinese ones take 21 bytes in UTF-8 and still
    // fit.
    if (characters.size() > 7) return "名号最多七个字，还请精简！";
    if (!std::all_of(characters.begin(), characters.end(), isFit)) return "名号中不可有空格与符号！";
    // Two servers may each have a role of the same name.
    const bool isTaken = std::any_of(
        entries_.begin(), entries_.end(), [&](const Entry& e) { return e.role.srv_id() == server && e.role.name() == name; });
    return isTaken ? "此名号已有仙友使用，请另取一个！" : "";
}

msg::LoginRole& Accounts::add(const std::string& account, msg::LoginRole role) {
    // Ids start at 1001 and run on across all accounts and servers, so find(rid) needs neither of
    // them.
    role.set_rid(entries_.empty() ? 1001 : entries_.back().role.rid() + 1);
    Entry& entry = entries_.emplace_back(Entry{account, std::move(role)});
    save();
    return entry.role;
}
