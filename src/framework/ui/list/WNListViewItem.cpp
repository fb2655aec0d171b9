#include "framework/ui/list/WNListViewItem.h"

namespace lussetApp::ui {

WNListViewItem::~WNListViewItem() {
    // Outside the scene nobody else ends its actions and timers.
    if (m_node && !m_node->getParent()) {
        m_node->cleanup();
    }
}

}  // namespace lussetApp::ui
