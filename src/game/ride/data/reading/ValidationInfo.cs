namespace Velmora;

/// <summary>Messages that a loader of ride data has about its file.</summary>
public sealed class ValidationInfo
{
    readonly List<string> m_ErrorMessages = [], m_WarningMessages = [], m_LogMessages = [];

    public IReadOnlyList<string> ErrorMessages => m_ErrorMessages.AsReadOnly();
    public IReadOnlyList<string> WarningMessages => m_WarningMessages.AsReadOnly();
    public IReadOnlyList<string> LogMessages => m_LogMessages.AsReadOnly();

    /// <summary>Merges the messages of several loaders.</summary>
    public static ValidationInfo Combine(IEnumerable<ValidationInfo> parts)
    {
        ValidationInfo merged = new();
        foreach (var part in parts) merged.Merge(part);
        return merged;
    }

    public void AddError(string message) => m_ErrorMessages.Add(message);
    public void AddWarning(string message) => m_WarningMessages.Add(message);
    public void AddLogMessage(string message) => m_LogMessages.Add(message);

    public void Merge(ValidationInfo? validationInfo)
    {
        if (validationInfo is null) return;
        m_ErrorMessages.AddRange(validationInfo.m_ErrorMessages);
        m_WarningMessages.AddRange(validationInfo.m_WarningMessages);
        m_LogMessages.AddRange(validationInfo.m_LogMessages);
    }

    public void Clear()
    {
        m_ErrorMessages.Clear();
        m_WarningMessages.Clear();
        m_LogMessages.Clear();
    }
}
