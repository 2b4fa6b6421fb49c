using Velmora.Tests.Framework.Core;

// In place of the entry that the test package makes: one test starts this program again and ends it while it saves.
return args is ["save", var folder] ? SaveLoop.Run(folder) : 0;
