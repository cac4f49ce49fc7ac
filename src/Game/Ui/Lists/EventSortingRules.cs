namespace Zorv.Ui;

/// <summary>During an event, lists can also be ordered by its currencies.</summary>
public static class EventSortingRules
{
    extension(EventContentService)
    {
        /// <summary>
        /// Adds the event's rules and sorts the whole list; what stood there already stays, so hand it a list of your own.
        /// </summary>
        public static void AppendEventSortingRule(long eventContentId, bool checkCharacterBonus, ref List<SortingRule> sortingRules)
        {
            if (DataManager.Get<EventContentData>() is not EventContentData events)
                return;
            foreach (var type in events.GetEventCurrencyItemTypesByEventContentId(eventContentId))
                if (type <= EventContentItemType.EventToken5
                    && (!checkCharacterBonus || events.HasCharacterBonusForEventContentItemType(eventContentId, type)))
                    sortingRules.Add(SortingRule.EventItem + (int)type);
            sortingRules.Sort();
        }
    }
}
