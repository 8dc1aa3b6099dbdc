#pragma once
#include <string>

/// Draws people with things in their hands: every food while it is eaten, and every movement of clips.json that is made
/// for a thing. Rows: 110 cm tall, standing and seated; 195 cm tall, standing and seated.
void filmThings(const std::string& folder, const std::string& only);
