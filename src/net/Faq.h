#pragma once

#include <string>

// The support page of the signed-in player.
class Faq {
public:
    static std::string getURL();
    static void openURL();
};
