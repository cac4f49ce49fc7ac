using Zorv.LipSync;

namespace Zorv.Presentation;

/// <summary>Moves a character's mouth to her voice.</summary>
public static class Lipsync
{
    /// <summary>In a clip's name: it says the player's own name, which may have changed since it was last heard.</summary>
    private const string CallName = "CALLNAME";

    /// <summary>Voices whose mouth can't be made, so that each is reported once.</summary>
    private static readonly HashSet<(SkeletonData, string)> Silent = [];

    /// <summary>After each download of the player's call name.</summary>
    public static void LoadCallNameLipsync(this LipsyncDataRepository repository)
    {
        var cues = TTSService.LoadCallNameLipsync();
        repository.AddLipsyncOverride("CALLNAME1", cues);
        repository.AddLipsyncOverride("CALLNAME2", cues);
    }

    /// <summary>
    /// `baseAnimationName` is the face with which she speaks: her skeleton tells the mouths that go with it. A clip is made when it is
    /// first heard and shared by everybody with her skeleton. False when she has no mouth for that face.
    /// </summary>
    public static bool TryPlayLipsync(this LipsyncDataRepository repository, string baseAnimationName, string clipName,
        SpineCharacter? character)
    {
        if (clipName == "" || character == null || character.SkeletonAnimation?.Data is not SkeletonData data
            || data.Modifiers.Find(modifier => modifier.Name == baseAnimationName) is not SpineLipsyncApplier applier)
            return false;
        if (clipName.Contains(CallName, StringComparison.Ordinal))
            data.Clips.RemoveAll(clip => clip.Name == clipName);
        if (data.FindClip(clipName) == null && !TryMake(repository, data, applier, clipName))
            return true;
        character.PlayLipsync(clipName);
        return true;
    }

    private static bool TryMake(LipsyncDataRepository repository, SkeletonData data, SpineLipsyncApplier applier, string clipName)
    {
        if (!repository.TryGetMouthSegmentKeyFrames(clipName, out var keyFrames) || Silent.Contains((data, clipName)))
            return false;
        try
        {
            var mouth = new SpineMouthInfo(data, applier.NameSetting);
            SpineProcess.AddMouthAnimation(data, [.. keyFrames.Select(static frame => frame.ToTimedMouth())], clipName, mouth);
            return true;
        }
        catch (Exception error)
        {
            Silent.Add((data, clipName));
            Log.Error($"The mouth of {data.Name} for '{clipName}'", error);
            return false;
        }
    }
}
