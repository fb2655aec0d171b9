/*
 * Turns two JSON files into lists of topics and articles, read anew on each call and kept in the
 * order of the file.
 */
#include "scenes/menu/HelpBook.h"

#include "framework/json/ServerObject.h"
#include "ui/util/UtilityForFile.h"

std::vector<HelpBook::Topic> HelpBook::readTopics() {
    std::vector<Topic> topics;
    const JsonTree file(UtilityForFile::getFileContents("help_index.json"));
    for (const yajl_val entry : arrayItems(file)) {
        const ServerObject topic(entry);
        topics.push_back({topic.integer("id"), topic.text("title"), topic.text("url")});
    }
    return topics;
}

std::vector<HelpBook::Article> HelpBook::readArticles(int64_t topic) {
    std::vector<Article> articles;
    const JsonTree file(UtilityForFile::getFileContents("help.json"));
    for (const yajl_val entry : arrayItems(file)) {
        const ServerObject article(entry);
        // An article names its topic by number: index_id must equal the topic's id. A topic that
        // no article names gives an empty list.
        if (article.integer("index_id") == topic) {
            articles.push_back({article.text("title"), article.text("body")});
        }
    }
    return articles;
}
