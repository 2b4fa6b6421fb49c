namespace Velmora;

/// <summary>Animator parameters of the horse on the carousel and at the end of a ride.</summary>
public class MainMenuAnimatorData : AnimatorData
{
    int chooseMe, rearing;

    public int ChooseMeHash => Hash(ref chooseMe, "ChooseMe");
    public int RearingHash => Hash(ref rearing, "RearingAnimation");
}

/// <summary>Animator parameters of the horse in its stable.</summary>
public class StableAnimatorData : AnimatorData
{
    int posReaction, equipArmour, armourType, m_Happiness, openMouth, mouthChew, no, reaction02;

    public int PosReactionHash => Hash(ref posReaction, "PositiveReaction");
    public int EquipArmourHash => Hash(ref equipArmour, "EquipArmour");
    public int ArmourTypeHash => Hash(ref armourType, "ArmourType");
    public int HappinessHash => Hash(ref m_Happiness, "Happiness");
    public int OpenMouthHash => Hash(ref openMouth, "OpenMouth");
    public int MouthChewHash => Hash(ref mouthChew, "MouthChew");
    public int NoHash => Hash(ref no, "No");
    public int Reaction02Hash => Hash(ref reaction02, "Reaction02");
}
