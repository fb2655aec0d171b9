#pragma once

#include <functional>
#include <vector>

#include "data/news/NoticeEntries.h"
#include "scenes/news/CharacterCard.h"
#include "ui/richtext/RZTextArea.h"

class InfoColumn;
class RZNormalScene;

// Makes the entries of news pages: each a framed column of pictures, texts and characters.
class NoticeCards {
public:
    static constexpr float WIDTH = 310;

    // Without the last nobody is led to his crews.
    NoticeCards(RZNormalScene& screen, float pictureScale, std::function<void()> editCrews = {})
        : m_screen(screen), m_pictureScale(pictureScale), m_editCrews(std::move(editCrews)) {}

    engine::Node* create(const NoticeEntry& entry);
    // Of the board game's event, with its reward.
    engine::Node* createForBoardGame(const NoticeEntry& entry);
    // What texts stand on.
    struct Ground {
        const char* file;
        engine::Rect center;  // of what is stretched
        engine::Size more;    // than the text
    };
    static inline const Ground CAMPAIGN{"campaign_content_bg.png", {0, 5, 295, 88}, {15, 12}};
    // Characters with a bonus, and why.
    void addBoost(InfoColumn& column, const NoticeEntry::Boost& boost, const std::string& text,
                  const Ground& textGround = CAMPAIGN, const Ground& ground = CAMPAIGN);
    void addText(InfoColumn& column, const std::string& text, const Ground& ground = CAMPAIGN);
    // A tap on him is heard as on any other.
    void addCharacter(InfoColumn& column, CharacterCard card);

    // The piece of a text at a place on the screen that leads somewhere; null for none.
    const TextAreaImageObject* findLink(const engine::Point& inWorld) const;

private:
    void addTitle(InfoColumn& column, const std::string& title) const;
    void addStep(InfoColumn& column, const NoticeEntry::Step& step);

    RZNormalScene& m_screen;
    const float m_pictureScale;
    const std::function<void()> m_editCrews;
    std::vector<engine::Ref<RZTextArea>> m_texts;
};
