#pragma once

/** The two map pages and the steering page, to the window factory. */
void AddMapPages();
