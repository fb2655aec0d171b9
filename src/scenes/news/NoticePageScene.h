#pragma once

#include "data/news/NoticeEntries.h"
#include "framework/ui/list/WNListViewEventListener.h"
#include "resources/TinyResourceController.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"

class InfoColumn;

// What the operators tell on a page: titles, pictures and texts below each other. It is pushed.
class NoticePageScene : public RZNormalScene, public lussetApp::ui::WNListViewEventListener {
public:
    explicit NoticePageScene(NoticePage page) : m_page(page) {}

private:
    void initAppearance() override;
    void backButtonPressed() override;
    void showList(const std::vector<NoticeEntry>& entries);
    void addText(InfoColumn& column, const std::string& text);
    // Pieces of the texts lead somewhere.
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

    const NoticePage m_page;
    TinyResourceController m_pictures;
    std::vector<engine::Ref<RZTextArea>> m_texts;
};
