#pragma once

#include <vector>

#include "core/ref.h"
#include "core/text/string.h"

/** The lists of the search index, the file that comes with some sets of maps. Each entry of its top
 *  list has a list of its own, and each entry of that a list of pairs of names. The upper two lists
 *  are searched under their translated names too. */

struct tListQuery {
  enum tLevel { Top, Sub, Pairs };
  enum tWay { Prefix, Forward, Backward };

  tLevel level = Top;
  /** The names that begin with the text, or a page from it on. */
  tWay way = Prefix;
  tString text = {};
  int pageSize = 0;
  /** Below the top: the `object` of the match whose list it is. */
  tSharedHandle context = {};
};

struct tNameMatch {
  tString name;
  /** The second name of a pair, the maps' own for a translated one, else the name again. */
  tString text2;
  /** On a page of the top list: the beginning of the entry's second name. */
  tString text3;
  bool flagA = false, flagB = false;
  tSharedHandle object;
};

struct tNameMatches {
  /** Sorted, each name once. */
  std::vector<tNameMatch> matches;
  /** Of a prefix: one more than a page is there. */
  bool hasMore = false;
};

tNameMatches SearchNameList(const tListQuery& query);

/** Those of the top entry of this name; 0 without one. */
std::uint32_t LookupIndexFlags(const tString& name);
