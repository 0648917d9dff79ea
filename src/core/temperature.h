#pragma once

constexpr double CelsiusToFahrenheit(double celsius) { return celsius * 1.8 + 32; }
constexpr double CelsiusToKelvin(double celsius) { return celsius + 273.15; }
