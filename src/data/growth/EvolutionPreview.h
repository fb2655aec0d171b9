#pragma once

#include <memory>

#include "data/growth/GrowthChecks.h"

// The base as an evolution would make him: the new form, with what he has learned.
std::shared_ptr<const CharacterDataDetail> createEvolutionPreview(const CharacterDataDetail& base,
                                                                  const EvolutionPattern& pattern);

// What becomes of the crews in which he stands.
EvolvedCrews getEvolvedCrews(const CharacterDataDetail& base, const CharacterDataDetail& after);
