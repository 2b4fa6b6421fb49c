namespace Velmora;

/// <summary>The parameters of the horse on the carousel and at a ride's end.</summary>
public class MainMenuAnimatorData : AnimatorData
{
    int m_ChooseMe, m_Rearing;

    public int ChooseMeHash => Hash(ref m_ChooseMe, "ChooseMe");
    public int RearingHash => Hash(ref m_Rearing, "RearingAnimation");
}

/// <summary>The parameters of the horse in its stable.</summary>
public class StableAnimatorData : AnimatorData
{
    int m_PosReaction, m_EquipArmour, m_ArmourType, m_Happiness, m_OpenMouth, m_MouthChew, m_No, m_Reaction02;

    public int PosReactionHash => Hash(ref m_PosReaction, "PositiveReaction");
    public int EquipArmourHash => Hash(ref m_EquipArmour, "EquipArmour");
    public int ArmourTypeHash => Hash(ref m_ArmourType, "ArmourType");
    public int HappinessHash => Hash(ref m_Happiness, "Happiness");
    public int OpenMouthHash => Hash(ref m_OpenMouth, "OpenMouth");
    public int MouthChewHash => Hash(ref m_MouthChew, "MouthChew");
    public int NoHash => Hash(ref m_No, "No");
    public int Reaction02Hash => Hash(ref m_Reaction02, "Reaction02");
}
