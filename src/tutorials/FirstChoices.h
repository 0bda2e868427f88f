#pragma once

// What a player chooses once for nothing, because a lesson asks him.
namespace FirstChoices {
void NameCity();         // opens the field with the name that it was given
void DressForNothing();  // the first gladiator
}  // namespace FirstChoices
