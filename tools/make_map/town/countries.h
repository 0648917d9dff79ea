#pragma once

#include <string>

namespace mapmaker {

/** "Belgium" for "BE". The United States are "USA", as the unit knows them. A text that is no code of two
 *  letters stays what it is. */
std::string CountryName(const std::string& code);

/** "IL" for "Illinois", and nothing for what is no state of the United States. */
std::string StateCode(const std::string& name);

}  // namespace mapmaker
