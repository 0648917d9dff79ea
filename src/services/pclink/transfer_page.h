#pragma once

/** The page that shows how new software comes, over whatever cable. It takes the place of the others without
 *  asking; they come back when the transfer has ended. For any task. */
void ShowTransferPage();
void ShowPagesBeforeTransfer();
