using System.Collections;
using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

/// <summary>States that control the horse's speed.</summary>
public sealed class ePlayerStateId : TypeSafeEnum
{
    public static readonly ePlayerStateId CONTROLLED_SPEED_STATE = new();
    public static readonly ePlayerStateId ACCELERATION_STATE = new();
    public static readonly ePlayerStateId TOP_SPEED_STATE = new();
    public static readonly ePlayerStateId FAILEDRUN_STATE = new();
    public static readonly ePlayerStateId FAILEDRUN_CHECK_STATE = new();
    public static readonly ePlayerStateId SUCCESSFULRUN_STATE = new();
    public static readonly ePlayerStateId HILLSLIDE_ACCELERATION_STATE = new();
    public static readonly ePlayerStateId HILLSLIDE_DECELERATION_STATE = new();

    static ePlayerStateId() { }

    public static implicit operator ePlayerStateId(string value) => CastedImplicitOperator<ePlayerStateId>(value);
}

public class PlayerState : State
{
    [Stored] public string m_PlayerStateId = "";

    public override string StateId { get => m_PlayerStateId; set => m_PlayerStateId = value; }
    protected PlayerContext m_PlayerContext => (PlayerContext)CurrentContext;
    public override string GetNextStateId() => "";

    /// <summary>One section of the acceleration to top speed.</summary>
    public sealed class SpeedCurve
    {
        public const string HASH_KEY_END_SPEED_RATIO = "EndSpeedRatio",
            HASH_KEY_SPEED_OF_INCREASE = "SpeedOfIncrease", HASH_KEY_INTERPOLATION_TYPE = "InterpolationType";

        public float m_EndingRatio = 1, m_SpeedOfIncrease = 1;                // the latter in ratio per second
        public InterpolateValue.EaseType m_Easetype = InterpolateValue.EaseType.Linear;

        public SpeedCurve() { }

        /// <summary>Parses strings such as "EndSpeedRatio:0.7".</summary>
        public SpeedCurve(IEnumerable? entries)
        {
            foreach (object? entry in entries ?? Array.Empty<object>())
            {
                string[] parts = (entry as string ?? "").Split(':', StringSplitOptions.RemoveEmptyEntries);
                if (parts.Length < 2) continue;
                string key = parts[0].Trim(), value = parts[1].Trim();
                bool isNumber = DataParser.TryParseFloat(value, out float number);
                if (key == HASH_KEY_END_SPEED_RATIO && isNumber) m_EndingRatio = number;
                else if (key == HASH_KEY_SPEED_OF_INCREASE && isNumber) m_SpeedOfIncrease = number;
                else if (key == HASH_KEY_INTERPOLATION_TYPE && !isNumber && Enum.TryParse(value, out InterpolateValue.EaseType ease)) m_Easetype = ease;
            }
        }
    }
}
