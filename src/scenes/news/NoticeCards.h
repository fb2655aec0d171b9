#pragma once

#include <functional>
#include <vector>

#include "data/news/NoticeEntries.h"
#include "scenes/news/CharacterCard.h"
#include "ui/layout/steering_information.h"
#include "ui/richtext/RZTextArea.h"

class InfoColumn;
class RZNormalScene;

// Makes the entries of news pages: each a framed column of pictures, texts and characters.
class NoticeCards {
public:
    static constexpr float WIDTH = 310;
    struct Look {
        float pictureScale = 1;
        // Of texts, and what they stand on where nothing else is said.
        const rzlayout::Layout& text = rzlayout::steering_information::INFORMATION_DESCRIPTION;
        float textWidth = 280;
        NewsGround ground{"campaign_content_bg.png", {0, 5, 295, 88}, {15, 12}};
    };

    // Without the last nobody is led to his crews.
    NoticeCards(RZNormalScene& screen, Look look, std::function<void()> editCrews = {})
        : m_screen(screen), m_look(std::move(look)), m_editCrews(std::move(editCrews)) {}

    engine::Node* create(const NoticeEntry& entry);
    // Of the board game's event, with its reward.
    engine::Node* createForBoardGame(const NoticeEntry& entry);
    // Characters with a bonus, and why, which stands on a ground.
    void addBoost(InfoColumn& column, const NoticeEntry::Boost& boost, const std::string& text,
                  const NewsGround& ground);
    void addText(InfoColumn& column, const std::string& text) {
        addText(column, text, m_look.ground);
    }
    void addText(InfoColumn& column, const std::string& text, const NewsGround& ground);
    // A tap on him is heard as on any other.
    void addCharacter(InfoColumn& column, CharacterCard card);

    // The piece of a text at a place on the screen that leads somewhere; null for none.
    const TextAreaImageObject* findLink(const engine::Point& inWorld) const;

private:
    void addTitle(InfoColumn& column, const std::string& title,
                  const char* band = "steeringInformation_bg_titlebace.png") const;
    // All about a character.
    std::function<void()> opening(int64_t characterId);
    void addStep(InfoColumn& column, const NoticeEntry::Step& step);

    RZNormalScene& m_screen;
    const Look m_look;
    const std::function<void()> m_editCrews;
    std::vector<engine::Ref<RZTextArea>> m_texts;
};
