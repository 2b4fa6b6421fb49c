namespace Engine;

/// <summary>Messages for when the game's texts are not loaded yet, or no longer: in the system's language, as far as the game speaks it.</summary>
public static class HostErrors
{
    public static string AlreadyRunning => Localize(
        $"{Host.Title} is already open: please continue in the other window.\nIf there is none, another program is using the saved games. Please try again in a few minutes: nothing is lost.",
        $"{Host.Title} ist schon offen: Spielen Sie im anderen Fenster weiter.\nEs gibt keines? Dann benutzt ein anderes Programm gerade die Spielstände. Bitte in einigen Minuten noch einmal starten: Es geht nichts verloren.",
        $"{Host.Title} ya está abierto: siga jugando en la otra ventana.\n¿No hay ninguna? Entonces otro programa está usando las partidas guardadas. Vuelva a empezar dentro de unos minutos: no se pierde nada.",
        $"{Host.Title} est déjà ouvert\u00A0: continuez à jouer dans l'autre fenêtre.\nIl n'y en a pas\u00A0? Un autre programme utilise alors les parties enregistrées. Relancez le jeu dans quelques minutes\u00A0: rien n'est perdu.");

    public static string CannotSave(string folder) => Localize(
        $"This folder is not writable:\n{folder}\n\nYou can play, but your progress will not be saved.",
        $"In diesen Ordner kann nichts geschrieben werden:\n{folder}\n\nSie können spielen, aber es wird nicht gespeichert.",
        $"No se puede escribir nada en\n{folder}\n\nPuede jugar, pero no se guardará.",
        $"Impossible d'écrire dans\n{folder}\n\nVous pouvez jouer, mais rien ne sera conservé.");

    public static string SavesInaccessible(string folder) => Localize(
        $"The saved games cannot be opened. Another program, such as a backup or a virus scanner, may be using them: please try again in a few minutes. Nothing is lost.\n\nIf that does not help, they may belong to another user of this computer. To start over, rename this folder; it keeps the old games:\n{folder}",
        $"Die Spielstände lassen sich nicht öffnen. Vielleicht benutzt sie gerade ein anderes Programm, etwa eine Datensicherung oder ein Virenscanner: Bitte in einigen Minuten noch einmal starten. Es geht nichts verloren.\n\nHilft das nicht? Dann gehören sie vielleicht einem anderen Benutzer dieses Computers. Wer diesen Ordner umbenennt, fängt neu an und behält den alten:\n{folder}",
        $"No se pueden abrir las partidas guardadas. Quizá las esté usando otro programa, como una copia de seguridad o un antivirus: vuelva a abrir el juego dentro de unos minutos. No se pierde nada.\n\n¿No ha servido? Entonces quizá pertenezcan a otro usuario de este ordenador. Cambie el nombre de esta carpeta para empezar de cero; la antigua se conserva:\n{folder}",
        $"Les parties enregistrées ne s'ouvrent pas. Un autre programme, comme une sauvegarde ou un antivirus, les utilise peut-être\u00A0: relancez le jeu dans quelques minutes. Rien n'est perdu.\n\nCela n'a pas suffi\u00A0? Elles appartiennent peut-être à un autre utilisateur de cet ordinateur. Renommez ce dossier pour repartir de zéro\u00A0; l'ancien est conservé\u00A0:\n{folder}");

    public static string NotSaved => Localize(
        "Your latest progress could not be saved: the disk is full or write-protected.",
        "Das zuletzt Gespielte konnte nicht gespeichert werden: Auf der Festplatte ist kein Platz, oder sie ist gesperrt.",
        "Lo último que se ha jugado no se ha podido guardar: no queda sitio en el disco, o está bloqueado.",
        "Ce qui a été joué en dernier n'a pas pu être enregistré\u00A0: le disque est plein ou verrouillé.");

    public static string NoDisplay(string reason) => Localize(
        $"{Host.Title} could not find a display ({reason}).",
        $"{Host.Title} hat keinen Bildschirm zum Spielen gefunden ({reason}).",
        $"{Host.Title} no ha encontrado ninguna pantalla para jugar ({reason}).",
        $"{Host.Title} n'a trouvé aucun écran pour jouer ({reason}).");

    public static string NoGraphicsDriver(string reason) => Localize(
        $"This computer's graphics driver is missing or too old for {Host.Title}: please install a current one ({reason}).",
        $"Der Grafiktreiber dieses Computers ist für {Host.Title} zu alt oder fehlt: Bitte einen neuen installieren ({reason}).",
        $"El controlador gráfico de este ordenador es demasiado antiguo para {Host.Title} o falta: instale uno nuevo ({reason}).",
        $"Le pilote graphique de cet ordinateur est trop ancien pour {Host.Title}, ou absent\u00A0: installez-en un nouveau ({reason}).");

    public static string MissingLibrary(string name) => Localize(
        $"{Host.Title} needs a system library that is missing. Please install {name}.",
        $"{Host.Title} braucht einen Teil des Systems, der hier fehlt. Bitte {name} installieren.",
        $"{Host.Title} necesita una parte del sistema que falta aquí. Instale {name}.",
        $"{Host.Title} a besoin d'une partie du système qui manque ici. Installez {name}.");

    public static string FilesAreDamaged => Localize(
        "Some of the game's files are missing or damaged. Please unpack the archive again: your progress is kept.",
        "Einige Dateien des Spiels fehlen oder sind beschädigt. Bitte das Archiv noch einmal entpacken: Alles Gespielte bleibt erhalten.",
        "Faltan archivos del juego o están dañados. Vuelva a descomprimirlo: todo lo jugado se conserva.",
        "Des fichiers du jeu manquent ou sont abîmés. Décompressez l'archive encore une fois\u00A0: tout ce qui a été joué est conservé.");

    public static string CannotStart(string reason) => Localize(
        $"The game could not start.\n\n{reason}", $"Das Spiel konnte nicht starten.\n\n{reason}",
        $"El juego no ha podido empezar.\n\n{reason}", $"Le jeu n'a pas pu démarrer.\n\n{reason}");

    static string Localize(string english, string german, string spanish, string french) => Host.Language.Split('-')[0] switch
    {
        "de" => german,
        "es" => spanish,
        "fr" => french,
        _ => english,
    };
}
