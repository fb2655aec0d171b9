#pragma once

#include <functional>
#include <memory>
#include <string>

class HeldResources;
class RZHttpConnector;

// Downloads a single container, stores it, lets it be held and tells whether it is there. Whoever
// drops the connector is told nothing.
std::shared_ptr<RZHttpConnector> fetchContainer(const std::string& url, const std::string& folder,
                                                const std::string& name, HeldResources& holder,
                                                std::function<void(bool isThere)> callback);
