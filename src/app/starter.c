// What one double-clicks on Windows: runs the game in the folder "program", as .NET's own starter would.
// From inside the archive Windows unpacks this file alone. .NET's starter then ends without a word; this one says what to do.
#include <windows.h>

#define ROOM 32768                      // letters of the longest path
#define MISSING (int)0x80008083         // what .NET answers without its library

typedef int (*Run)(int count, wchar_t **words, const wchar_t *starter, const wchar_t *folder, const wchar_t *game);

static const wchar_t *Advice(void)
{
    switch (PRIMARYLANGID(GetUserDefaultUILanguage()))
    {
        case LANG_GERMAN: return L"Bitte zuerst das ganze Archiv entpacken: mit der rechten Maustaste darauf klicken und „Alle extrahieren“ wählen.\n\n"
            L"Danach „velmora“ im neuen Ordner starten.";
        case LANG_SPANISH: return L"Para jugar, descomprima antes todo el archivo: haga clic derecho en él y elija «Extraer todo».\n\n"
            L"Luego abra «velmora» en la carpeta nueva.";
        case LANG_FRENCH: return L"Pour jouer, décompressez d'abord toute l'archive\u00A0: faites un clic droit dessus et choisissez «\u00A0Extraire tout\u00A0».\n\n"
            L"Lancez ensuite «\u00A0velmora\u00A0» dans le nouveau dossier.";
        default: return L"To play, unpack the whole archive first: right-click it and choose \"Extract All\".\n\n"
            L"Then start \"velmora\" in the new folder.";
    }
}

void Start(void)
{
    static wchar_t starter[ROOM], folder[ROOM], game[ROOM], library[ROOM];
    int count, last = GetModuleFileNameW(NULL, starter, ROOM - 32);
    wchar_t **words = CommandLineToArgvW(GetCommandLineW(), &count);
    lstrcpyW(folder, starter);
    while (folder[last] != L'\\') last--;
    lstrcpyW(folder + last, L"\\program");
    lstrcatW(lstrcpyW(game, folder), L"\\velmora.dll");
    lstrcatW(lstrcpyW(library, folder), L"\\hostfxr.dll");

    HMODULE host = LoadLibraryW(library);
    Run run = host ? (Run)(void *)GetProcAddress(host, "hostfxr_main_startupinfo") : NULL;
    int code = run ? run(count, words, starter, folder, game) : MISSING;
    if ((code & ~0xFF) == (MISSING & ~0xFF))        // .NET's own codes: another file is missing
        MessageBoxW(NULL, Advice(), L"Velmora", MB_ICONINFORMATION | MB_SETFOREGROUND);
    ExitProcess(code);
}
