#include "npc/states.h"

#include <array>
#include <string>
#include <utility>

namespace {
/// The name of a state as written in states.h. The compiler puts it into the signature: "... [state = st::freetime]".
template <st::State state>
std::string spelled() {
    const std::string_view signature = __PRETTY_FUNCTION__, value = signature.substr(signature.rfind(' ') + 1);
    return value.starts_with("st::") ? std::string(value.substr(4, value.size() - 5)) : std::string();
}
template <size_t... states>
auto spellAll(std::index_sequence<states...>) {
    return std::array{spelled<st::State(states)>()...};
}
}  // namespace

const char* st::name(int state) {
    static const auto names = spellAll(std::make_index_sequence<100>());
    return state >= 0 && state < int(names.size()) ? names[size_t(state)].c_str() : "";
}
