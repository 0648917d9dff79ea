#pragma once

// The windows with which the factory tests a unit. Each call adds one to the window factory.

/** The page of the word "TEST": it opens the tests below, one after the other and without end. */
void AddTestLauncher();
void AddLcdTest();  // also by itself, with "LCDTEST"
void AddKeyTest();
void AddAudioTest();
void AddSonarTest();  // also by itself, with "TUNINGTEST"
void AddSerialPortTest();
void AddCanTest();
void AddEthernetTest();
void AddCardTest();

/** Two pages for measuring what the unit radiates, offered until it has had its reset. */
void AddHardwareTestPage();
void AddLcdPatternPage();

/** A page of "Bus Setup". */
void AddEthernetDiagnostics();
