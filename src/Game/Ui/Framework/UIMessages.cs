namespace Zorv.Ui;

public abstract class UIMessage(UIBase uiBase) : BaseMessage
{
    public UIBase UIBase { get; } = uiBase;
}

/// A screen that is being opened exists and is about to load.
public sealed class UIOpenStartMessege(UIBase uiBase) : UIMessage(uiBase);

/// A screen is shown.
public sealed class UIOpenMessage(UIBase uiBase) : UIMessage(uiBase);

/// A screen's opening animation is over.
public sealed class UIEndOpenAnimationMessage(UIBase uiBase) : UIMessage(uiBase);

public sealed class UICloseMessage(UIBase uiBase) : UIMessage(uiBase);
