using System.Text;

namespace Vorel.Email;

/// <summary>Writes the e-mail to a draft file that any mail program opens, because the game itself opens nothing but web pages.</summary>
public static class EmailManager
{
    public static string DraftPath => Path.Join(Host.DataFolder, "Letter.eml");

    public static void SendEmail(string receivers, string subject, string body, bool hasAttachment, string? attachmentPath, string? attachmentName,
        string? attachmentMimeType, bool isHtml)
    {
        const string boundary = "=velmora-part=";
        string mediaType = isHtml ? "text/html" : "text/plain";
        var message = new StringBuilder($"X-Unsent: 1\r\nTo: {RemoveLineBreaks(receivers)}\r\nSubject: {EncodeWord(subject)}\r\nMIME-Version: 1.0\r\n");
        if (hasAttachment && File.Exists(attachmentPath))
        {
            message.Append($"Content-Type: multipart/mixed; boundary=\"{boundary}\"\r\n\r\n--{boundary}\r\n");
            AppendPart(message, mediaType + "; charset=utf-8", Encoding.UTF8.GetBytes(body));
            string name = EncodeWord(attachmentName ?? Path.GetFileName(attachmentPath));
            message.Append($"--{boundary}\r\nContent-Disposition: attachment; filename=\"{name}\"\r\n");
            AppendPart(message, RemoveLineBreaks(attachmentMimeType ?? "application/octet-stream"), File.ReadAllBytes(attachmentPath));
            message.Append($"--{boundary}--\r\n");
        }
        else AppendPart(message, mediaType + "; charset=utf-8", Encoding.UTF8.GetBytes(body));
        File.WriteAllText(DraftPath, message.ToString());
        Log.Info($"The email draft was saved as {DraftPath}");
    }

    static void AppendPart(StringBuilder message, string contentType, byte[] content) => message.Append(
        $"Content-Type: {contentType}\r\nContent-Transfer-Encoding: base64\r\n\r\n{Convert.ToBase64String(content, Base64FormattingOptions.InsertLineBreaks)}\r\n");

    // A line break would start a new header.
    static string RemoveLineBreaks(string text) => text.ReplaceLineEndings(" ");
    static string EncodeWord(string text) => $"=?utf-8?B?{Convert.ToBase64String(Encoding.UTF8.GetBytes(text))}?=";
}
