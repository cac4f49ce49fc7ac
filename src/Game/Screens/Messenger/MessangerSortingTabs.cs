namespace Zorv.Screens;

/// <summary>By what students are sorted: in the messenger, for the cafe's invitation and for an event's meetings.</summary>
public sealed class MessangerStudentSortingTab : TabController<SortingRule>;

public sealed class MessangerChatSortingTab : TabController<ChatSortingRule>;
