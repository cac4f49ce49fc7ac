/*
 * Plain data for stage script steps. None of these classes overrides Execute, so GroundCommand
 * alone decides what running one does, and they differ only in their type and in the fields that a
 * reader picks up. Giving one an effect on the battle means adding an override.
 */
namespace Zorv.Battles;

// Commands that change nothing in the battle: the presentation reads them.

public sealed class GroundCommandCharacterEmoji : GroundCommand
{
    public EmojiEvent EmojiEvent;
}

public sealed class GroundCommandCharacterEmojiRepeat : GroundCommand
{
    public EmojiEvent EmojiEvent;
    public int LoopCount;
    public bool IsPlay;
}

public sealed class GroundCommandRemoveFromCameraTarget : GroundCommand
{
    public List<string>? EntityCommandIds;
}

public sealed class GroundCommandOperator : GroundCommand
{
    public string? GroupId;
}

public sealed class GroundCommandPlayPropAnimation : GroundCommand
{
    public int propKey;
    public string? animationName;
}

public sealed class GroundCommandResetPropAnimation : GroundCommand
{
    public int propKey;
    public string? animationName;
}

public sealed class GroundCommandSetActiveSkillCardColider : GroundCommand
{
    public bool Active;
}

public sealed class GroundCommandTutorial : GroundCommand
{
    public long CharacterId;
}
