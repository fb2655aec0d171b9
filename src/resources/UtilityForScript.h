#pragma once

#include <set>
#include <string>
#include <string_view>

// The text of a scenario, a command with its arguments in each line.
namespace UtilityForScript {

// Adds the names of all files that the commands use, so that they can be there before it plays.
void samplingFilenameFromScenarioText(std::set<std::string>& files, std::string_view text);

}  // namespace UtilityForScript
