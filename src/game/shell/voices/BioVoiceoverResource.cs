using Velmora;
using Vorel.Achievements;
using Vorel.Audio.Voiceovers.Assets;

namespace Vorelworks.Voiceovers.VoiceoverResources;

/// <summary>A horse's story in pieces, one more for every second flower.</summary>
public class BioVoiceoverResource : VoiceoverResourceCollection
{
    [Stored] public string m_CharacterId = "";

    public override VoiceoverResource? GetNextVoiceover()
    {
        if (string.IsNullOrEmpty(m_CharacterId)) return null;
        int flowers = CustomAchievementManager.Instance.GetNbRewardsEarned(m_CharacterId);
        if (flowers % 2 == 0 && flowers / 2 < Voiceovers.Count) return Voiceovers[flowers / 2];
        return flowers == 1 && Voiceovers.Count > 0 && CustomSaveManager.Instance.FtuxCharacter == m_CharacterId ? Voiceovers[0] : null;
    }

    public override VoiceoverResource? GetPreviousVoiceover() => GetNextVoiceover();

    public override Sound? GetAudioClip()
    {
        Current = GetNextVoiceover();
        return Current?.AudioClip;
    }

    public override void OnStarted() => Current?.OnStarted();
    public override void OnEnded() => Current?.OnEnded();
}
