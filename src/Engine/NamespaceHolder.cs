namespace Zorv.Engine { internal static class NamespaceHolder; }
