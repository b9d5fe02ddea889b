// The rows of a ranking: place, name, value, reward, or whatever else it tells. They come page by page as the player scrolls
// to the end.
//
//     RankList<msg::Ranked> ranks_{getControl<ListView>("ListView_PaiHang"), takeRow("Button_renwu"),
//         [this](Node& row, const msg::Ranked& r) { showRankPlace(row, r.rank_num()), setText(row, "Text_juese", r.name()); },
//         [](int board, int page) { RankController::getInstance().c11800(board, page); }};
//     ...
//     ranks_.show(RankType::Fight);                                           // from its first page
//     ranks_.add(d.type(), d.page(), d.total_page(), d.rank_lists());         // with every answer: takes those that are due
//
// A ranking without boards of several kinds shows board 0.
#pragma once

#include <algorithm>
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "core/network/Neter.h"
#include "core/system/TimerTool.h"
#include "engine/base/Logger.h"
#include "engine/ui/ListView.h"

std::string rankText(int place);  // 0: not on the board
// In a row with the layout part CommonUI.MingCi: a medal for the first three places, a number for the others.
void showRankPlace(const Node& row, int place);

template <class Entry> class RankList final : public Owner {
public:
    using Fill = std::function<void(Node& row, const Entry& entry)>;
    using Ask = std::function<void(int board, int page)>;  // pages count from 1
    RankList(ListView& list, std::unique_ptr<Node> row, Fill fill, Ask ask)
        : list_(list), row_(std::move(row)), fill_(std::move(fill)), ask_(std::move(ask)) {
        list_.onScroll([this] { scrolled(); });
    }

    void show(int board) {
        TimerTool::remove(making_);
        waiting_.clear();
        list_.clear();
        list_.jumpToPercent(0);
        board_ = board;
        ask(1);
    }
    // Whether it is the page that was asked for last.
    bool isCurrent(int board, int page) const { return page_ && board == board_ && page == page_; }
    // One that comes twice shows once.
    template <class Entries> void add(int board, int page, int pages, Entries&& entries) {
        if (!isCurrent(board, page) || hasCome_) return;
        hasCome_ = true;
        pages_ = pages;
        for (const Entry& entry : entries) waiting_.push_back(entry);
        making_ = TimerTool::add(*this, 0, [this](double) { makeRow(); });
    }

private:
    void ask(int page) {
        page_ = page;
        hasCome_ = false;
        Neter::untilAnswered([this, page] {
            ask_(board_, page);
            return this;
        });
    }
    void makeRow() {  // one a frame, so that long pages do not halt the game
        if (waiting_.empty()) return TimerTool::remove(making_);
        auto row = row_->clone();
        fill_(*row, waiting_.front());
        waiting_.pop_front();
        list_.push(std::move(row));
    }
    void scrolled() {
        if (making_ || !list_.isAtEnd()) return;
        if (hasCome_ && page_ < pages_) ask(page_ + 1);
        else Logger::debug("当前排行榜已经没有下一页了", board_, page_);
    }

    ListView& list_;
    const std::unique_ptr<Node> row_;
    const Fill fill_;
    const Ask ask_;
    std::deque<Entry> waiting_;
    Timer making_;
    int board_ = 0, page_ = 0, pages_ = 0;
    bool hasCome_ = false;
};
