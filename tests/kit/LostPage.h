#pragma once

#include <string>

// A page of the player's database on a phone whose memory can't give it back any more, for as long
// as this lives or until the game has made another file.
class LostPage {
public:
    // The first one of this table.
    explicit LostPage(const std::string& table);
    ~LostPage();
    LostPage(const LostPage&) = delete;
    LostPage& operator=(const LostPage&) = delete;

private:
    const std::string m_path;
    const std::string m_keptPath;
};
