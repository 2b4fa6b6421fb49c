using System.Collections;
using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Configurations;
using Vorel.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Lets two other horses join in side view: preferably ones that the player does not own yet, in full armor.</summary>
public sealed class ExtraGuardianSpawner : Component
{
    const int NUM_EXTRA_GUARDIANS = 2, NUM_OF_NEIGHS_SFX_START = 3, NUM_OF_NEIGHS_SFX_END = 2;
    const string CONFIG_EXTRA_GUARDIAN_FREQUENCY = "ExtraGuardianFrequency";
    const float NEIGH_DELAY_MIN = 0.75f, NEIGH_DELAY_MAX = 1.25f;

    [Stored] public ExtraGuardianController m_ExtraGuardianLeft = null!, m_ExtraGuardianRight = null!;
    [Stored] public Sound? m_BiomeTransition;
    [Stored] public List<Sound> m_SpawnSFX = [];

    eCharacterId m_CurrentRunCharacter = eCharacterId.LILY;
    internal int m_ExtraGuardianFrequency = 2, m_CurrentExtraGuardianAttempt;
    Coroutine? initialization;
    bool m_IsInitialized, m_HasPlayedNeighOnceOnMatchUp, m_HasSpawnedGuardian;

    /// <summary>Read when road segments are generated.</summary>
    public bool WillSpawnOnNext =>
        m_ExtraGuardianFrequency == 0 ? m_CurrentExtraGuardianAttempt == 0 : m_CurrentExtraGuardianAttempt % m_ExtraGuardianFrequency == 0;

    /// <summary>True if companions run along in this side view.</summary>
    public bool HasSpawned => m_HasSpawnedGuardian;

    /// <summary>Called for every biome.</summary>
    public void Initialize(eCharacterId characterId)
    {
        if (!m_IsInitialized)
        {
            m_CurrentRunCharacter = characterId;
            m_ExtraGuardianFrequency = ConfigurationManager.Instance.GetIntValue(CONFIG_EXTRA_GUARDIAN_FREQUENCY, 2);
            FrameUpdateVariables.OnSideScrollingChanged += OnSideScrollingChanged;
            m_IsInitialized = true;
        }
        initialization?.Stop();
        initialization = Run(InitializeGuardians(SelectExtraGuardians()));
    }

    // Initializes one horse per frame: a new biome takes long enough to load, and the side view is still far.
    IEnumerator InitializeGuardians(List<eCharacterId> horses)
    {
        ExtraGuardianController[] controllers = [m_ExtraGuardianLeft, m_ExtraGuardianRight];
        for (int i = 0; i < horses.Count; i++)
        {
            yield return null;
            controllers[i].Initialize(horses[i], GetCharacterData(horses[i]));
        }
    }

    List<eCharacterId> SelectExtraGuardians()
    {
        List<eCharacterId> chosen = [];
        Choose(StoreExtensions.GetLockedCharacters());
        if (chosen.Count < NUM_EXTRA_GUARDIANS) Choose(StoreExtensions.GetUnlockedCharacters());
        return chosen;

        void Choose(List<eCharacterId> candidates)
        {
            candidates.Remove(m_CurrentRunCharacter);
            while (candidates.Count > 0 && chosen.Count < NUM_EXTRA_GUARDIANS)
            {
                int i = Rng.Range(0, candidates.Count);
                chosen.Add(candidates[i]);
                candidates.RemoveAt(i);
            }
        }
    }

    static CharacterData GetCharacterData(eCharacterId characterId)
    {
        CharacterData data = new(characterId);
        if (StoreExtensions.IsItemLocked(characterId)) data.SetArmorSet(characterId, eArmourId.eEnhancement.PETAL);
        return data;
    }

    void OnSideScrollingChanged(bool isSideScrolling)
    {
        if (!isSideScrolling)
        {
            m_ExtraGuardianLeft.BreakAwayExtraGuardian();
            m_ExtraGuardianRight.BreakAwayExtraGuardian();
            PlayNeighIfGuardianWasSpawned();
            return;
        }
        m_HasSpawnedGuardian = m_ExtraGuardianFrequency >= 1 && m_CurrentExtraGuardianAttempt % m_ExtraGuardianFrequency == 0;
        m_CurrentExtraGuardianAttempt++;
        if (!m_HasSpawnedGuardian) return;
        if (m_BiomeTransition != null) AudioManager.Current?.PlaySFX(m_BiomeTransition);
        m_ExtraGuardianLeft.StartExtraGuardian();
        m_ExtraGuardianRight.StartExtraGuardian();
    }

    /// <summary>Plays the companions' farewell.</summary>
    public void PlayNeighIfGuardianWasSpawned()
    {
        if (m_HasSpawnedGuardian) PlayNeighSFX(NUM_OF_NEIGHS_SFX_END);
        m_HasPlayedNeighOnceOnMatchUp = m_HasSpawnedGuardian = false;
    }

    public void UpdateSpeed()
    {
        m_ExtraGuardianLeft.UpdateSpeed();
        m_ExtraGuardianRight.UpdateSpeed();
    }

    public void UpdatePosition()
    {
        if (!m_HasPlayedNeighOnceOnMatchUp && (m_ExtraGuardianLeft.IsInMatchingState || m_ExtraGuardianRight.IsInMatchingState))
        {
            PlayNeighSFX(NUM_OF_NEIGHS_SFX_START);
            m_HasPlayedNeighOnceOnMatchUp = true;
        }
        m_ExtraGuardianLeft.UpdatePosition();
        m_ExtraGuardianRight.UpdatePosition();
    }

    void PlayNeighSFX(int count)
    {
        if (m_SpawnSFX.Count < count) return;
        m_SpawnSFX.Shuffle();
        this.StartStoppableCoroutine(PlayNeighs(count), true);
    }

    // Plays one after the other: of sounds delayed together, only the last would be heard.
    IEnumerator PlayNeighs(int count)
    {
        for (int i = 0; i < count; i++)
        {
            if (i > 0) yield return Wait.Seconds(Rng.Range(NEIGH_DELAY_MIN, NEIGH_DELAY_MAX));
            AudioManager.Current?.PlaySFX(m_SpawnSFX[i]);
        }
    }

    protected override void OnDestroyed() => FrameUpdateVariables.OnSideScrollingChanged -= OnSideScrollingChanged;
}
