#pragma once

#include "scenes/menu/MenuPageScene.h"

// Takes the code of a campaign, whose gift comes to the inbox.
class SerialCodeScene : public MenuPageScene {
protected:
    void initAppearance() override;

private:
    void askForCode(const std::string& text);
    void send(const std::string& code);
    void fetchMails(const std::string& message);
    void tell(const std::string& message);
    void openMails();
};
