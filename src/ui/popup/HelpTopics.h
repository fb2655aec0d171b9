#pragma once

#include <functional>
#include <string>
#include <vector>

class RZNormalScene;

// Help that is chosen from a list; each topic shows its pictures one below the other and leads
// back.
struct HelpTopic {
    std::string title;
    std::vector<std::string> pictures;
};
void showHelpTopics(RZNormalScene& screen, const std::string& title,
                    const std::vector<HelpTopic>& topics);
void showHelpPictures(RZNormalScene& screen, const std::vector<std::string>& pictures,
                      const std::function<void()>& closed = {}, const std::string& title = {});
// In a window of that height.
void showHelpPictures(RZNormalScene& screen, const std::vector<std::string>& pictures, int height,
                      const std::function<void()>& closed = {});
