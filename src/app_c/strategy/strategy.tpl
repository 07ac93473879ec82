<div w-class="book" w-plugin='{"mod":"zu_common/ui/press"}'>
    <img src="tb_book" w-class="icon" />
    <span class="on_blue" w-class="label">学校秘籍</span>
</div>
