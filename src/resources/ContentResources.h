#pragma once

#include <cstdint>
#include <vector>

// Under which content ids a download finds what belongs to a character.
class ContentResources {
public:
    // Both append to the ids.
    static void setFaceContentId(int64_t characterId, std::vector<int64_t>& contentIds);
    static void setVoiceContentId(int64_t characterId, std::vector<int64_t>& contentIds);
    // Appends to the characters' own ids, with which such a list begins.
    static void addFacesAndVoices(std::vector<int64_t>& characterIds);
};
