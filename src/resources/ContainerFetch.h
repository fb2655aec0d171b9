#pragma once

#include <functional>
#include <memory>
#include <string>

class RZHttpConnector;

// Downloads a single container, stores and attaches it, and tells whether it is there. Whoever
// drops the connector is told nothing.
std::shared_ptr<RZHttpConnector> fetchContainer(const std::string& url, const std::string& folder,
                                                const std::string& name,
                                                std::function<void(bool isThere)> callback);
