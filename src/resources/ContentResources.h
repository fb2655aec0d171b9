#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "resources/AttachedResources.h"

// Downloaded resources of a single quest, character or movie.
class ContentResources : public AttachedResources {
public:
    // The maps whose file names begin with a quest's prefix.
    bool addResourceQuestMap(const std::string& prefix, bool isAtOnce);
    void clearResourceQuestMap(const std::string& prefix, bool isFileKept);

    // Large files come in parts, which are joined when the file is needed and deleted after that.
    // False when it can't be joined or is no container.
    static bool attachResourceFile(const std::string& name);
    using AttachedResources::clearResourceFile;
    static void clearResourceFile(const std::string& name);

    // A character's pictures and its movie.
    bool attachMotionIllustCharacterResource(int64_t characterId);
    void detachMotionIllustCharacterResource(int64_t characterId);
    // Of all these characters; one whose containers aren't there is left out. False when a movie
    // can't be joined.
    bool attachImmersiveIllustCharactersResource(int64_t characterId,
                                                 const std::vector<int64_t>& others);
    void detachImmersiveIllustCharactersResource(int64_t characterId,
                                                 const std::vector<int64_t>& others);

    // Appends the content ids under which a download finds a character's faces and voices.
    static void setFaceContentId(int64_t characterId, std::vector<int64_t>& contentIds);
    static void setVoiceContentId(int64_t characterId, std::vector<int64_t>& contentIds);
};
