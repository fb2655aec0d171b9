#pragma once

#include "scenes/menu/HelpBook.h"
#include "scenes/menu/MiscMenuBaseScene.h"

// The game's help: topics, their articles, and an article's text.

class HelpIndexListScene : public MiscMenuBaseScene {
public:
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    void initAppearance() override;
    void callbackFromPopScene() override;

private:
    std::vector<HelpBook::Topic> m_topics;
    lussetApp::ui::WNListView* m_list = nullptr;  // a child
};

// Lies over the screen that opened it.
class HelpDataListScene : public MiscMenuBaseScene {
public:
    explicit HelpDataListScene(HelpBook::Topic topic) : m_topic(std::move(topic)) {}

    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;
    void callbackFromPopScene() override;

private:
    const HelpBook::Topic m_topic;
    std::vector<HelpBook::Article> m_articles;
    lussetApp::ui::WNListView* m_list = nullptr;  // a child
};

// Lies over the screen that opened it.
class HelpDetailScene : public MenuPageScene {
public:
    explicit HelpDetailScene(HelpBook::Article article) : m_article(std::move(article)) {}

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    const HelpBook::Article m_article;
};
