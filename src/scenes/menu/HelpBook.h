#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The game's help, as its downloaded files have it. Without them it is empty.
namespace HelpBook {

struct Topic {
    int64_t id = 0;
    std::string title;
    std::string url;  // of a topic that has a page instead of articles
};
std::vector<Topic> readTopics();

struct Article {
    std::string title;
    std::string body;
};
std::vector<Article> readArticles(int64_t topic);

}  // namespace HelpBook
