/*
 * Works out where text fits into the pictures of an animation. Entries keep the order of add, with
 * names cut to the form that the table uses. update takes the room from the table, scales it with
 * the player and moves it to where the part was drawn. front hands out the first result until
 * eraseFront makes the next entry the first. A new entry's rectangle is empty until update has
 * run.
 */
#include "ui/animation/RZSSMsgRectList.h"

#include <map>

#include "ui/animation/LTSSPlayer.h"

using engine::Rect;

std::optional<Rect> findMessageRect(std::string_view picture) {
    // Built at the first call and then kept. The views used as keys point to string literals,
    // which last as long as the program.
    static const std::map<std::string_view, Rect> rects = {
        {"scenario_comment_dummy_1", {40, 34, 114, 66}},
        {"scenario_comment_dummy_2", {41, 32, 112, 70}},
        {"scenario_comment_dummy_3", {45, 32, 104, 70}},
        {"scenario_comment_normal3_1", {113, 48, 56, 38}},
        {"scenario_comment_normal3_1s", {110, 9, 56, 38}},
        {"scenario_comment_normal3_3", {98, 30, 70, 72}},
        {"scenario_comment_normal5_1", {79, 42, 78, 48}},
        {"scenario_comment_normal5_2", {76, 40, 78, 54}},
        {"scenario_comment_normal5_3", {78, 30, 76, 76}},
        {"scenario_comment_normal7_2", {43, 41, 108, 56}},
        {"scenario_comment_normal7_3", {46, 32, 100, 70}},
        {"scenario_comment_normal9_2", {34, 39, 126, 56}},
        {"scenario_comment_normal9_3", {33, 27, 128, 82}},
        {"scenario_comment_normal9_4", {37, 18, 118, 96}},
        {"scenario_comment_highlight3_1", {89, 42, 70, 40}},
        {"scenario_comment_highlight3_1s", {91, 14, 68, 42}},
        {"scenario_comment_highlight3_3", {93, 37, 68, 62}},
        {"scenario_comment_highlight5_1", {63, 48, 96, 38}},
        {"scenario_comment_highlight5_1s", {61, 17, 92, 38}},
        {"scenario_comment_highlight5_2", {61, 36, 92, 56}},
        {"scenario_comment_highlight5_3", {49, 34, 92, 66}},
        {"scenario_comment_highlight7_2", {41, 40, 106, 58}},
        {"scenario_comment_highlight7_3", {40, 33, 108, 72}},
        {"scenario_comment_highlight9_2", {35, 39, 122, 62}},
        {"scenario_comment_highlight9_3", {31, 32, 132, 72}},
        {"scenario_comment_highlight9_4", {36, 26, 130, 80}},
        {"scenario_comment_thinking", {50, 41, 122, 80}},
        {"scenario_comment_thinking_l", {50, 32, 98, 62}},
        {"scenario_comment_thinking_s", {67, 43, 66, 40}},
        {"scenario_comment_crell", {23, 24, 104, 84}},
        {"scenario_comment_windpin", {23, 24, 106, 84}},
        {"scenario_comment_windpin_2", {23, 24, 106, 84}},
        {"scenario_comment_shireisho", {24, 22, 92, 88}},
        {"scenario_comment_medicine", {23, 24, 102, 84}},
        {"scenario_comment_velmosk", {56, 38, 116, 60}},
        {"scenario_comment_001_01_020", {82, 41, 92, 54}},
        {"scenario_comment_001_01_110", {21, 24, 104, 84}},
        {"event_baloon_ex", {63, 23, 200, 64}},
        {"event_telop_narration", {27, 23, 250, 64}},
    };
    const auto found = rects.find(picture);
    return found == rects.end() ? std::nullopt : std::optional(found->second);
}

// Cuts both names at their first dot, so "a.b.png" becomes "a"; without a dot find returns npos
// and the whole name is kept. A folder would stay in the name and keep it from matching the table.
void RZSSMsgRectList::add(std::string_view original, std::string_view changed) {
    m_entries.push_back({std::string(original.substr(0, original.find('.'))),
                         std::string(changed.substr(0, changed.find('.')))});
}

void RZSSMsgRectList::eraseFront() {
    if (!m_entries.empty()) {
        m_entries.erase(m_entries.begin());
    }
}

Rect RZSSMsgRectList::front() const {
    return m_entries.empty() ? Rect() : m_entries.front().rect;
}

void RZSSMsgRectList::update(const LTSSPlayer& player) {
    for (Entry& entry : m_entries) {
        // The room depends on the picture that was loaded, while the part further down is found by
        // the original name. A picture that isn't in the table gets a room of zero size.
        Rect rect = findMessageRect(entry.changed).value_or(Rect());
        rect = {rect.x * player.getScaleX(), rect.y * player.getScaleY(),
                rect.width * player.getScaleX(), rect.height * player.getScaleY()};
        // A negative horizontal scale turns the span round: at -1, x 40 and width 114 become -40
        // and -114, and here -154 and 114.
        if (rect.width < 0) {
            rect.x += rect.width;
            rect.width = -rect.width;
        }
        LTSSPartState state;
        const engine::Sprite* sprite =
            player.getPartState(state, entry.original) ? state.sprite : nullptr;
        // Without a drawn sprite the rectangle stays relative to the origin. Otherwise the
        // sprite's parent converts the corner, as the bounding box is in the parent's space: a
        // corner at 100, 50 moves a room at 40, 34 to 140, 84.
        if (sprite && sprite->getContentSize().width > 0 && sprite->getContentSize().height > 0) {
            const engine::Point corner =
                sprite->getParent()->convertToWorldSpace(sprite->getBoundingBox().origin());
            rect.x += corner.x;
            rect.y += corner.y;
        }
        entry.rect = rect;
    }
}
