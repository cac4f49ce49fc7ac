/*
 * Plays an unlocking animation once and remembers that it was seen. CheckForCharacter puts the
 * clip at its start, leaves if the condition or the save data is missing, and then either jumps to
 * the clip's end or records the key and starts CoUnlock.
 */
using System.Collections;

namespace Zorv.Screens;

/// <summary>A lock that falls off once for each student, the first time that she is seen with what it kept.</summary>
public sealed class CharacterOpenConditionController : Behaviour
{
    public enum CharacterOpenConditionType
    {
        Weapon = 0,
        Skill = 1,
        Equipment = 2,
    }

    public CharacterOpenConditionType type;
    [Bind(Optional = true)] public SceneObject? lockCover;

    private ClipPlayer? player;

    public void CheckForCharacter(CharacterObject character)
    {
        player ??= GetComponent<ClipPlayer>();
        if (player?.Clip is not AnimationClip clip)
            return;
        // Comes before the tests, so that a return below leaves the lock closed, even if another
        // student had opened it on this object.
        Utility.SampleAnimation(player, clip.Name, 0);
        if (type == CharacterOpenConditionType.Weapon && !character.IsMaxGrade
            || !ClientSaveDataRepository.Instance.Contains<OpenedCondition>())
            return;
        var shown = ClientSaveDataRepository.Instance.Get<OpenedCondition>();
        var key = type == CharacterOpenConditionType.Weapon ? $"OpenWeapon_{character.UniqueId}" : "";
        if (shown.Contains(key))
        {
            Utility.SampleAnimation(player, clip.Name, 1);
            return;
        }
        if (lockCover != null)
            lockCover.SetActive(true);
        // Recorded before the animation runs, so breaking it off doesn't bring it back.
        shown.AddOpened(key);
        StartRoutine(CoUnlock(player, clip.Name));
    }

    private static IEnumerator CoUnlock(ClipPlayer player, string clip)
    {
        // Input stays held until the routine ends and disposes of this.
        using var hold = InputProtecter.Hold(InputLayer.Animation);
        yield return Utility.PlayAnimationYield(player, clip, false, null);
    }
}
