// How large a person is, compared with others.
#pragma once

class Character;

/// How many times as large as the usual body a person is, by growth (`height`) and by medicines (`titan`).
float sizeOf(const Character& who);
float centimetresOf(const Character& who);
/// Is this person neither a giant nor tiny? Only then can they ride on a back or in a saddle.
bool isOfUsualSize(const Character& who);
/// Are these two about equally tall? Some things can't be done together otherwise.
bool areOfOneSize(const Character& one, const Character& other);
/// Is `one` at least `times` as tall as `other`? With the default, a person who carries the taller one sees nothing
/// else.
bool isLarger(const Character& one, const Character& other, float times = 1.2f);
/// How many times as far apart these two keep as people of the usual size do, whatever they do together. The larger one
/// decides, and people of different size keep some more distance.
float spaceBetween(const Character& one, const Character& other);
