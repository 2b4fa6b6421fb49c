namespace Engine;

/// <summary>What has to be said while there are no texts yet, or none any more: in the machine's language as far as the game speaks it.</summary>
public static class Announcement
{
    public static string OpenAlready => In(
        $"{Host.Title} is open already.\nPlay on in the other window: there nothing gets lost.",
        $"{Host.Title} ist schon offen.\nSpielen Sie im anderen Fenster weiter: Dort geht nichts verloren.",
        $"{Host.Title} ya está abierto.\nSiga jugando en la otra ventana: allí no se pierde nada.",
        $"{Host.Title} est déjà ouvert.\nContinuez à jouer dans l'autre fenêtre : là, rien ne se perd.");

    public static string NothingIsKept(string folder) => In(
        $"Nothing can be written to\n{folder}\n\nYou can play, but it will not be kept.",
        $"In diesen Ordner kann nichts geschrieben werden:\n{folder}\n\nSie können spielen, aber es wird nicht gespeichert.",
        $"No se puede escribir nada en\n{folder}\n\nPuede jugar, pero no se guardará.",
        $"Rien ne peut être écrit dans\n{folder}\n\nVous pouvez jouer, mais rien ne sera conservé.");

    public static string NoPicture(string reason) => In(
        $"This machine's graphics driver offers no OpenGL 3.3 ({reason}).\nUpdate the driver, or install a software renderer such as Mesa.",
        $"Der Grafiktreiber dieses Rechners bietet kein OpenGL 3.3 ({reason}).\nBitte den Treiber erneuern oder einen Software-Renderer wie Mesa installieren.",
        $"El controlador gráfico de este equipo no ofrece OpenGL 3.3 ({reason}).\nActualiza el controlador o instala un renderizador por software como Mesa.",
        $"Le pilote graphique de cet ordinateur n'offre pas OpenGL 3.3 ({reason}).\nMettez le pilote à jour ou installez un moteur de rendu logiciel comme Mesa.");

    public static string FilesAreDamaged => In(
        "Some of the game's files are missing or damaged. Install it again: everything you have played is kept.",
        "Einige Dateien des Spiels fehlen oder sind beschädigt. Bitte neu installieren: Alles Gespielte bleibt erhalten.",
        "Faltan archivos del juego o están dañados. Vuelva a instalarlo: todo lo jugado se conserva.",
        "Des fichiers du jeu manquent ou sont abîmés. Réinstallez-le : tout ce qui a été joué est conservé.");

    public static string CannotStart(string reason) => In(
        $"The game could not start.\n\n{reason}", $"Das Spiel konnte nicht starten.\n\n{reason}",
        $"El juego no ha podido empezar.\n\n{reason}", $"Le jeu n'a pas pu démarrer.\n\n{reason}");

    static string In(string english, string german, string spanish, string french) => Host.Language.Split('-')[0] switch
    {
        "de" => german,
        "es" => spanish,
        "fr" => french,
        _ => english,
    };
}
