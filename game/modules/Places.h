/*
 * Lists the places for modules as one table of names and numbers, which a macro turns into the
 * named RefContext values of Places. The numbers fall into bands, with rooms from 50 to 149,
 * production halls from 150 to 199, then other places from 200 and narrative ones from 250. Names
 * ending in Last mark the end of a band. Water and oil sit inside the band of the halls, at 197
 * and 198.
 */
#pragma once

#include "framework/entities/EntityReferences.h"

// The places that cities have for modules: a city refers to the module on one by its name.
namespace dawn {

// Rooms are 50 and their index, production halls 150 and theirs; few of those have a name.
#define MODULE_PLACES(X)                                                                                              \
    X(Module_Main, 10) X(Module_Food, 11) X(Module_Canteen, 12) X(OBSOLETE_1, 13) X(Module_Watchtower, 14)           \
    X(Module_Storehouse, 15) X(Module_Hospital, 16)                                                                  \
    X(Module_Room_1, 50) X(Module_Room_2, 51) X(Module_Room_3, 52) X(Module_Room_4, 53) X(Module_Room_5, 54)         \
    X(Module_Room_6, 55) X(Module_Room_7, 56) X(Module_Room_8, 57) X(Module_Room_9, 58) X(Module_Room_10, 59)        \
    X(Module_Room_11, 60) X(Module_Room_12, 61) X(Module_Room_13, 62) X(Module_Room_14, 63) X(Module_Room_Last, 149) \
    X(Module_Resource_1, 150) X(Module_Resource_2, 151) X(Module_Resource_3, 152) X(Module_Resource_4, 153)          \
    X(Module_Resource_5, 154) X(Module_Resource_6, 155) X(Module_Resource_7, 156) X(Module_Resource_8, 157)          \
    X(Module_Resource_9, 158) X(Module_Resource_10, 159) X(Module_Resource_11, 160) X(Module_Resource_12, 161)       \
    X(Module_Resource_13, 162) X(Module_Resource_14, 163) X(Module_Water, 197) X(Module_Oil, 198)                    \
    X(Module_Resource_Last, 199)                                                                                     \
    X(Module_Other_1, 200) X(Module_Other_3, 201) X(Module_Other_4, 202) X(Module_Other_5, 203)                      \
    X(Module_Other_Last, 249)                                                                                        \
    X(Module_Narrative_1, 250) X(Module_Narrative_2, 251) X(Module_Narrative_3, 252) X(Module_Narrative_4, 253)      \
    X(Module_Narrative_5, 254) X(Module_Narrative_6, 255) X(Module_Narrative_7, 256) X(Module_Narrative_8, 257)      \
    X(Module_Narrative_9, 258) X(Module_Narrative_10, 259) X(Module_Narrative_Last, 299)
// A number can't always be told from the name: Module_Room_14 is 63, but Module_Other_3 is 201, as
// there is no Module_Other_2. The numbers from 64 to 148 belong to rooms without a name.
MORE_NAMES(RefContext, Places, MODULE_PLACES)

}  // namespace dawn
