#pragma once

#include <vector>

#include "engine/Layer.h"
#include "framework/ui/list/WNVirtualListView.h"

class RZSSPlayer;
class RZTouchScrollBar;
namespace QuestResult {
struct DropItem;
struct FinishReply;
}  // namespace QuestResult

// What a quest has dropped, opened one after the other in rows of five.
class ResultDrops : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    // "isPresented" tells whether a new character is to be presented.
    static ResultDrops* create(const QuestResult::FinishReply& result,
                               std::function<bool(const QuestResult::DropItem&)> isPresented);
    ~ResultDrops() override;
    bool init(const QuestResult::FinishReply& result,
              std::function<bool(const QuestResult::DropItem&)> isPresented);
    using Layer::init;

    enum class State { Opening, NewCharacter, Over };
    // One frame. A tap hurries the drop that opens, and those after it.
    State open(bool isTapped);
    // Of the new character.
    uint64_t getUserCharacterId() const;
    // The new character has been presented.
    void goOn();
    // Long lists can be scrolled once all is open.
    void letScroll();

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* cell) override;

private:
    void addCaption();
    void addList();
    RZSSPlayer* player(size_t index) const;
    void play();
    bool openOne(bool isTapped);
    void addMarks(size_t index);

    const QuestResult::FinishReply* m_result = nullptr;
    std::function<bool(const QuestResult::DropItem&)> m_isPresented;
    std::vector<engine::Ref<RZSSPlayer>> m_players;  // by drop
    size_t m_index = 0;
    int m_nextDropFrame = -1;
    int m_pause = 0;
    bool m_hasBegun = false;
    bool m_isHurried = false;
    // Children, null without drops.
    lussetApp::ui::WNVirtualListView* m_list = nullptr;
    RZTouchScrollBar* m_scrollBar = nullptr;
};
