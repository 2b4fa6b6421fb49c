// The program that players double-click on Windows. Runs the game in the folder "program", like the starter that .NET builds.
// If it is opened inside the archive, Windows unpacks only this file. .NET's starter would then exit silently; this one explains what to do.
#include <windows.h>

#define MAX_PATH_LENGTH 32768           // characters
#define HOST_MISSING (int)0x80008083    // .NET's exit code without its host library

typedef int (*Run)(int count, wchar_t **arguments, const wchar_t *starter, const wchar_t *folder, const wchar_t *game);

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
    static wchar_t starter[MAX_PATH_LENGTH], folder[MAX_PATH_LENGTH], game[MAX_PATH_LENGTH], library[MAX_PATH_LENGTH];
    int count, last = GetModuleFileNameW(NULL, starter, MAX_PATH_LENGTH - 32);
    wchar_t **arguments = CommandLineToArgvW(GetCommandLineW(), &count);
    lstrcpyW(folder, starter);
    while (folder[last] != L'\\') last--;
    lstrcpyW(folder + last, L"\\program");
    lstrcatW(lstrcpyW(game, folder), L"\\velmora.dll");
    lstrcatW(lstrcpyW(library, folder), L"\\hostfxr.dll");

    HMODULE host = LoadLibraryW(library);
    Run run = host ? (Run)(void *)GetProcAddress(host, "hostfxr_main_startupinfo") : NULL;
    int code = run ? run(count, arguments, starter, folder, game) : HOST_MISSING;
    if ((code & ~0xFF) == (HOST_MISSING & ~0xFF))   // one of .NET's own codes: a file is missing
        MessageBoxW(NULL, Advice(), L"Velmora", MB_ICONINFORMATION | MB_SETFOREGROUND);
    ExitProcess(code);
}
