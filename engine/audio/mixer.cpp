/*
 * Keeps one decibel value per name in a map that Set overwrites and Get merely searches, so asking
 * never creates an entry.
 */
#include "engine/audio/mixer.h"
#include "engine/app/session.h"
#include <map>
#include <string>

namespace engine::Mixer {

static Session<std::map<std::string, float, std::less<>>> s_numbers;

void Set(std::string_view parameter, float decibels) { (*s_numbers)[std::string(parameter)] = decibels; }
float Get(std::string_view parameter)
{
    auto number = s_numbers->find(parameter);
    return number == s_numbers->end() ? 0 : number->second;
}

} // namespace engine::Mixer
