// The closed test, whose roles are deleted before the official launch: its rewards for logins, and the red packets that gather gold
// on the first days. Only the server says whether it runs; until the role leaves, that stays so.
#pragma once

#include <cstdint>
#include <set>

#include "core/system/Session.h"
#include "deletetest.pb.h"
#include "engine/base/Value.h"

class DeleteTestController final : public Ctrl<DeleteTestController> {
public:
    DeleteTestController();

    bool _isDelTest = false;  // it runs: its icons are there
    bool _isFirst = false;  // hides the same features as the test does
    void c14136();

    // --- Logins. EVENT_DEL_TEST_LOGIN_GET after each claim.
    static constexpr int kLoginTip = 181;  // the icon's red dot, told anew after each change
    int day = 1;  // with a login
    std::set<int> dayGet;  // whose rewards are claimed
    static const std::vector<Value>& rewards();  // three: a wing, a title, a mount
    static bool isClaimedHere(const Value& reward) { return reward["type"].toInt() == 1; }  // others come by mail after the launch
    bool isDue(const Value& reward) const;
    void c14137();
    void c14138(int ofDay);  // claims

    // --- Red packets. EVENT_DEL_TEST_RED_PACKET_REFRESH.
    google::protobuf::RepeatedPtrField<msg::TestRedPacket> redPacketList;
    bool getCashStatus = false;  // they were cashed out
    int64_t getSomeDayGoldNum(int ofDay) const;
    int64_t getTotalGoldNum() const;
    bool isCashTime() const;  // the first days are over and have brought something
    void c14151();
    void c14152();  // cashes them out

private:
    void switchIcons();
    void checkLoginTips();
    void checkCashTips();
};
