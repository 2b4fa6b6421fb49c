using System.Runtime.InteropServices;
using System.Text;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The system's message box, for when the game cannot display anything itself.</summary>
static unsafe class MessageBox
{
    const int LineLength = 72;                                                            // characters: some systems do not wrap lines
    static volatile bool isOpen;

    /// <summary>Returns the index of the pressed button, or -1.</summary>
    internal static int Show(string title, string text, string[] buttons)
    {
        if (buttons.Length == 0) buttons = ["OK"];
        var strings = new List<nint>();
        byte* ToUtf8(string s)
        {
            nint p = Marshal.StringToCoTaskMemUTF8(s);
            strings.Add(p);
            return (byte*)p;
        }
        try
        {
            var data = stackalloc SDL_MessageBoxButtonData[buttons.Length];
            for (int i = 0; i < buttons.Length; i++)
            {
                data[i] = new SDL_MessageBoxButtonData { buttonID = i, text = ToUtf8(buttons[i]) };
                if (i == 0) data[i].flags = SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
                if (i == buttons.Length - 1) data[i].flags |= SDL_MessageBoxButtonFlags.SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;
            }
            var box = new SDL_MessageBoxData
                { window = Window.Handle, title = ToUtf8(title), message = ToUtf8(WordWrap(text)), numbuttons = buttons.Length, buttons = data };
            int pressed = -1;
            isOpen = true;
            return SDL_ShowMessageBox(&box, &pressed) ? pressed : -1;
        }
        finally
        {
            isOpen = false;
            foreach (nint p in strings) Marshal.FreeCoTaskMem(p);
        }
    }

    /// <summary>Breaks the text into lines that fit a small screen.</summary>
    internal static string WordWrap(string text)
    {
        var lines = new StringBuilder();
        int length = 0;
        foreach (string word in text.Replace("\n", " \n ").Split(' '))
        {
            if (word == "\n")
            {
                lines.Append('\n');
                length = 0;
                continue;
            }
            if (length > 0 && length + word.Length >= LineLength)
            {
                lines.Append('\n');
                length = 0;
            }
            if (length > 0) lines.Append(' ');
            lines.Append(word);
            length += word.Length + 1;
        }
        return lines.ToString();
    }

    /// <summary>Kills the program if a message box is open, as it would wait for an answer forever. On Linux, the box may be a process of its own.</summary>
    internal static void ForceExitIfOpen()
    {
        if (!isOpen) return;
        if (OperatingSystem.IsLinux())
            foreach (string thread in Directory.EnumerateDirectories("/proc/self/task"))
                foreach (string child in File.ReadAllText(Path.Combine(thread, "children")).Split(' ', StringSplitOptions.RemoveEmptyEntries))
                    Kill(int.Parse(child, System.Globalization.CultureInfo.InvariantCulture));
        Kill(Environment.ProcessId);                                                      // a normal exit closes the display, and would wait for the box
    }

    static void Kill(int processId)
    {
        try { System.Diagnostics.Process.GetProcessById(processId).Kill(); }
        catch (Exception error) when (error is ArgumentException or InvalidOperationException or System.ComponentModel.Win32Exception) { }     // has exited
    }
}
