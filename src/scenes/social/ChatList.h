#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "data/social/LiveRoom.h"
#include "engine/Layer.h"
#include "framework/ui/list/WNVirtualListView.h"

// All lines of the chat. It opens at the newest one, and slides there when one more comes.
class ChatList : public engine::Layer, public lussetApp::ui::WNVirtualListViewEventListener {
public:
    // The code of the sender whose icon was tapped; empty anywhere else.
    using SenderTapped = std::function<void(const std::string& userCode)>;

    static ChatList* create(const engine::Size& size, SenderTapped tapped);
    bool init(const engine::Size& size, SenderTapped tapped);
    using Layer::init;

    void show(const LiveRoom::Messages& messages);

    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;
    void itemOutTouchEnded(lussetApp::ui::WNVirtualListView* view, engine::Touch* touch) override;

private:
    float heightOf(const RoomMessage& message);

    engine::Size m_size;
    SenderTapped m_tapped;
    LiveRoom::Messages m_messages;
    // By the messages' keys, so that each text is laid out only once.
    std::unordered_map<std::string, float> m_heights;
    lussetApp::ui::WNVirtualListView* m_list = nullptr;  // a child
};
