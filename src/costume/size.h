// How large somebody is beside others.
#pragma once

class Character;

/// How many times the usual body, whatever made it so: growth (`height`) as well as medicines (`titan`).
float sizeOf(const Character& who);
float centimetresOf(const Character& who);
/// Neither a giant nor tiny, as a back and a saddle ask for.
bool isOfUsualSize(const Character& who);
/// About as tall: neither has the other one's hips before its face.
bool areOfOneSize(const Character& one, const Character& other);
/// Is one so many times as tall as the other? From the usual number on, whoever carries the taller one sees nothing
/// else.
bool isLarger(const Character& one, const Character& other, float times = 1.2f);
/// How many times as far as people of the usual size two keep from each other, whatever they do together: the larger
/// one tells, and a smaller one leaves it more room before the hips.
float spaceBetween(const Character& one, const Character& other);
