using System.Text;

namespace Vorel.Email;

/// <summary>Leaves a letter as a file that any mail program opens: nothing but web pages is opened by the game itself.</summary>
public static class EmailManager
{
    public static string DraftPath => Path.Join(Host.DataFolder, "Letter.eml");

    public static void SendEmail(string receivers, string subject, string body, bool hasAttachment, string? attachmentPath, string? attachmentName,
        string? attachmentMimeType, bool isHtml)
    {
        const string edge = "=velmora-part=";
        string kind = isHtml ? "text/html" : "text/plain";
        var letter = new StringBuilder($"X-Unsent: 1\r\nTo: {OneLine(receivers)}\r\nSubject: {Word(subject)}\r\nMIME-Version: 1.0\r\n");
        if (hasAttachment && File.Exists(attachmentPath))
        {
            letter.Append($"Content-Type: multipart/mixed; boundary=\"{edge}\"\r\n\r\n--{edge}\r\n");
            Part(letter, kind + "; charset=utf-8", Encoding.UTF8.GetBytes(body));
            string name = Word(attachmentName ?? Path.GetFileName(attachmentPath));
            letter.Append($"--{edge}\r\nContent-Disposition: attachment; filename=\"{name}\"\r\n");
            Part(letter, OneLine(attachmentMimeType ?? "application/octet-stream"), File.ReadAllBytes(attachmentPath));
            letter.Append($"--{edge}--\r\n");
        }
        else Part(letter, kind + "; charset=utf-8", Encoding.UTF8.GetBytes(body));
        File.WriteAllText(DraftPath, letter.ToString());
        Log.Plain($"The letter is in {DraftPath}");
    }

    static void Part(StringBuilder letter, string kind, byte[] content) => letter.Append(
        $"Content-Type: {kind}\r\nContent-Transfer-Encoding: base64\r\n\r\n{Convert.ToBase64String(content, Base64FormattingOptions.InsertLineBreaks)}\r\n");

    // A line break would begin a new header.
    static string OneLine(string text) => text.ReplaceLineEndings(" ");
    static string Word(string text) => $"=?utf-8?B?{Convert.ToBase64String(Encoding.UTF8.GetBytes(text))}?=";
}
