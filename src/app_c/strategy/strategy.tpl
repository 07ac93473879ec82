<div w-class="book">
    <img src="tb_book" w-class="icon" />
</div>
