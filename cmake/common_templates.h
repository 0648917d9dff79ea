#pragma once

// The compiler precompiles a template's text, but makes its functions anew for every source file,
// even those that only the standard headers themselves call. Not so the ones that it has had to run:
// these it makes at once, and they are precompiled with the rest.

#include <cstdint>
#include <string>
#include <vector>

namespace common_templates {

template <class tChar>
constexpr bool UseString() {
  using tText = std::basic_string<tChar>;
  const tText filled(40, tChar{'a'});
  const tChar* letters = filled.c_str();
  tText a(letters), b(letters, 3), c(letters, letters + 3), d(filled.begin(), filled.end()), e(a);
  tText moved(std::move(e)), viewed(std::basic_string_view<tChar>{a});
  a += b, a += letters, a += tChar{'b'}, a.append(letters, 3), a.append(2, tChar{'c'});
  c = a, d = std::move(c), b = letters, b.assign(letters, 2);
  b.reserve(300), b.resize(200), b.insert(0, letters), b.erase(1, 2), b.replace(0, 1, letters);
  b = a + d + letters + tChar{'d'}, b = letters + b.substr(1), b = letters + a, b.pop_back();
  viewed.clear();
  return a != b && a != letters && a.compare(b) != 0 && a.find(tChar{'z'}) == tText::npos &&
         a.find(letters) == 0 && !a.empty() && a.data()[0] == a[0] && a.front() != a.back();
}

template <class T>
constexpr bool UseVector() {
  const T item{};
  std::vector<T> a, b(3), c(3, item), d{item, item}, e(b), f(b.begin(), b.end()), g(std::move(e));
  a.push_back(item), a.push_back(T{}), a.emplace_back(), a.reserve(9), a.resize(20), a.pop_back();
  a.insert(a.end(), b.begin(), b.end()), a.erase(a.begin()), a.assign(40, item);
  c = a, d = std::move(c), g.clear();
  return a == d && !a.empty() && a[0] == a.back() && a.size() > b.size();
}

static_assert(UseString<char>() && UseString<wchar_t>() && UseString<char8_t>() &&
              UseString<char16_t>() && UseString<char32_t>());
static_assert(UseVector<std::uint8_t>() && UseVector<int>() && UseVector<std::string>());

}  // namespace common_templates
