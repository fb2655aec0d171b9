#pragma once

#include "ui/frame/FooterPanel.h"

// The footer's menu of all that can be done with characters and ships.
class CharacterMenuLayer : public FooterPanel {
public:
    static FooterOverlay* create(FooterMenu& footer);
    bool init(FooterMenu& footer);
    using FooterPanel::init;

    // Asks whether the collection has rewards.
    void willOpen() override;

private:
    // Says until when something pays off better.
    struct Decoration;
    engine::Node* addDecoration(const Decoration& decoration, const std::string& picture,
                                int64_t endAt);
    void addReinforceRate();
    void addExchangeRate();
    void addSkillCampaign();
    void setCollectionMark(bool isShown);

    bool m_isCampaignOver = false;
    // Children.
    engine::Node* m_reinforceRate = nullptr;
    engine::Node* m_collectionMark = nullptr;
};
